// The card in the player's hand, and the place that it is held over.
#pragma once

#include "engine/scenes.h"

class CardPlace;
class Item;

// There is one in a scene. Its object is the layer that a card is moved to while it is dragged.
// It sends the card home as soon as the place that it came from closes.
class InventoryManagement : public Component, public Single<InventoryManagement> {
public:
    REFLECTED_TYPE(InventoryManagement)

    Item* GrabbedItem() const { return grabbedItem.Get(); }
    static bool IsCardHeld() { return Instance() && Instance()->GrabbedItem(); } // by any finger

    void Hold(Item* item); // none: it is let go
    void HoverOver(CardPlace* place);

protected:
    void Awake() override { ClaimInstance(this); }
    void LateUpdate() override;

private:
    Ref<Item> grabbedItem;
    Ref<CardPlace> hovered;
};
