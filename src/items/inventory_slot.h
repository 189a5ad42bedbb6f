// A cell of an item grid: seen where no card covers it, coloured while a card is held over it.
#pragma once

#include "engine/object.h"

class CanvasGroup;
class Image;

enum class SlotState { OldPosition, Ocupate, Normal, Placeable };

class InventorySlot : public Component {
public:
    REFLECTED_TYPE(InventorySlot)

    bool ocupate = false;

    void Paint(SlotState state);
    void ShowIfFree();
    void ShowAlways(); // also below a card that is held

private:
    Ref<::CanvasGroup> CanvasGroup;
    Ref<Image> slotImage;
    Color OcupateColor, CanPlaceColor, NormalColor, FromSlotColor;
};
