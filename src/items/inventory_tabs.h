// The hero's own cards where there is little room: what fights and what is carried along, on two tabs.
#pragma once

#include "items/hero_cards.h"

class Button;

// On a tab. A card that is held over it for a moment opens it.
class InventoryBackpackButton : public Component {
public:
    REFLECTED_TYPE(InventoryBackpackButton)

    bool isMainInventory = false; // else the backpack's
};

class InventoryTabs : public HeroCards {
public:
    REFLECTED_TYPE(InventoryTabs)

    bool IsMainInventoryShown() const;
    void ChangeInventory();
    void Lock(); // nothing can be moved or turned any more

protected:
    void Start() override;
    void Update() override;

private:
    Ref<Button> inventoryButton, backpackButton;
    float turnTime = 0.3f; // that a card is held over a tab until it opens
    float currentTime = 0; // that a tab has been hovered over
};
