/*
 * Colours one cell and hides it while a card covers it.
 */
#include "items/inventory_slot.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(InventorySlot, Component, CanvasGroup, slotImage, OcupateColor, CanPlaceColor, NormalColor,
                FromSlotColor)

void InventorySlot::Paint(SlotState state) {
    // In the order of SlotState, whose value is the index: Placeable is 3 and gives CanPlaceColor.
    const Color* colors[]{&FromSlotColor, &OcupateColor, &NormalColor, &CanPlaceColor};
    slotImage->color = *colors[size_t(state)];
}

void InventorySlot::ShowIfFree() { CanvasGroup->alpha = ocupate ? 0.f : 1.f; }
void InventorySlot::ShowAlways() { CanvasGroup->alpha = 1; }
