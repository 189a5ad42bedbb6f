/*
 * Tracks one held card and one hovered place, and tells the place when the hovering ends.
 */
#include "items/inventory_management.h"

#include "items/card_place.h"
#include "items/item.h"

REFLECTION_TYPE(InventoryManagement, Component)

void InventoryManagement::Hold(Item* item) {
    // The old place is told before the card changes.
    HoverOver(nullptr);
    grabbedItem = item;
}

void InventoryManagement::HoverOver(CardPlace* place) {
    if (hovered && !(hovered == place)) hovered->Hover(nullptr);
    hovered = place;
    if (place) place->Hover(grabbedItem.Get());
}

void InventoryManagement::LateUpdate() {
    if (grabbedItem && !grabbedItem->MayStayInHand()) grabbedItem->LetGo();
}
