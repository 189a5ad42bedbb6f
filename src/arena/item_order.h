// The order in which the automatic battle uses the hero's cards: the player taps them one after the other.
#pragma once

#include "engine/object.h"
#include "engine/ui/pointer.h"

class BackpackInventory;
class Button;
class Image;
class InventoryBackpackUI;
class Item;
class Label;

// Lies over a card and shows when it is used. What can be used several times a turn may have several numbers.
class ItemOrder : public Component {
public:
    REFLECTED_TYPE(ItemOrder)

    Event<ItemOrder*> OnTapped;
    Ref<Item> itemAttachTo;

    void ShowNumbers(const std::vector<int>& numbers);

protected:
    void Awake() override;

private:
    Ref<Button> button;
    Ref<Image> background;
    Ref<Label> orderNumber;
};

// Covers the screen while it is open: a tap beside the cards closes it.
class ItemOrderSelector : public Component, public Clickable {
public:
    REFLECTED_TYPE(ItemOrderSelector)

    void OnPointerClick(PointerEvent&) override { Close(); }

protected:
    void Awake() override;

private:
    void Open();
    void Close();
    void OnTapped(ItemOrder* badge);
    void ShowNumbers();
    BackpackInventory& Grid() const;

    TemplateRef itemOrderTemplate;
    Ref<InventoryBackpackUI> own;
    Ref<Object> editor, badges;       // all that is only there while it is open
    std::vector<Ref<Object>> buttons; // what isn't
    Ref<Button> clearButton, doneButton;
    std::vector<Ref<ItemOrder>> itemOrders;
    std::vector<Ref<ItemOrder>> itemOrdersActive; // an entry for each use
};
