/*
 * Builds a combatant's cards, which can't be grabbed, and clears them away when they are used up.
 * CreateItem enters a card once, under its upper left cell, though it marks each cell that the
 * card covers.
 */
#include "items/inventory.h"

#include "items/item_data.h"

REFLECTION_TYPE(Inventory, BackpackInventory)

Item* Inventory::CreateItem(std::shared_ptr<ItemScriptable> item, vec2 slot) {
    auto* card = MakeCard(std::move(item), slot, false);
    card->OnUseItem.Add(this, &Inventory::OnItemUse);
    card->OnItemDepleted.Add(this, &Inventory::OnItemDepleted);
    for (vec2 cell : GetSlots(*card).slot) MarkCovered(cell, true);
    Place(*card, slot);
    currentItems.push_back({slot, card});
    FinishCard(*card);
    return card;
}

// The card itself stays until the end of the battle: its last use is still being played.
void Inventory::OnItemDepleted(Item* item) {
    std::erase_if(currentItems, [&](auto& entry) { return entry.second == item; });
    data->RemoveItem(item->slotPosition);
    item->GetObject().SetActive(false);
    MarkCovered(item->slotPosition, false);
    RefreshInventorySlotsAlpha();
}

void Inventory::ResetAllItemStatusEffects() {
    for (auto* item : Items()) {
        item->RemoveAllStatusEffects();
        // The statuses are gone by now; this destroys the marks that they left on the card.
        item->UpdateStatus({});
    }
}
