// The item grid of a combatant: its cards are played, not moved.
#pragma once

#include "items/backpack_inventory.h"

// Dialogs that show items without letting the player move them use it too.
class Inventory : public BackpackInventory {
public:
    REFLECTED_TYPE(Inventory)

    Event<Item*> OnUseItem; // a card fires

    bool Takes(const Item&) const override { return false; }
    Item* CreateItem(std::shared_ptr<ItemScriptable> item, vec2 slot) override;
    void ResetAllItemStatusEffects();

private:
    void OnItemUse(Item* item) { OnUseItem.Raise(item); }
    void OnItemDepleted(Item* item);
};
