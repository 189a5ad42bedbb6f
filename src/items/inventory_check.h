// A look at the hero's items from anywhere: a panel in front of dialogs, to be read only.
#pragma once

#include "engine/scenes.h"
#include "items/hero_cards.h"

class Button;

class InventoryCheck : public HeroCards, public Single<InventoryCheck> {
public:
    REFLECTED_TYPE(InventoryCheck)

    bool IsInventoryOpen = false;

    void Setup(PlayerState& state) { ShowItems(state); }
    void OpenCloseInventory();

    // Where a dialog belongs that is opened from this panel; none while it is closed.
    static Object* LayerInFront();

protected:
    void Awake() override;

private:
    Ref<Object> invetoryContainer; // grows and shrinks
    Ref<Button> inventoryCloseButton, inventoryOpenButton;
};
