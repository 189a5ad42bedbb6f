/*
 * Answers questions about a hero's record and changes it directly, so that a saved hero can be
 * handled without making a PlayerState of him. Cards move through two paths: AddItem puts one into
 * a grid together with its state, while WaitForRoom and StopWaitingForRoom keep the queue of those
 * that found no place. Both keep paired fields in step, and nothing here saves.
 */
#include "core/player_state_data.h"

#include "core/player_state.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

static bool Holds(const std::vector<int>& ids, int id) { return std::find(ids.begin(), ids.end(), id) != ids.end(); }

void PlayerStateData::AfterRead() {
    // The fields type and allyID don't count: a popup with neither names nor an event is dropped
    // even if they are set.
    if (lastPopupOpened && lastPopupOpened->popupName.empty() && lastPopupOpened->enemyName.empty() &&
        lastPopupOpened->eventID == 0)
        lastPopupOpened.reset();
}

void PlayerStateData::LeaveMap() {
    hasKey = false;
    playerTileIndex = -1;
    lastPopupOpened.reset();
    ShopData.reset();
    FilledShops.Clear();
    completedTile.clear();
    pickpocketShopsTileIndexes.clear();
    mapData = {};
}

bool PlayerStateData::HasGuardianAngelPerk() const { return Holds(CurrentPerks, CharacterStats::guardianAngelPerk); }
bool PlayerStateData::HasGreedyPerk() const { return Holds(CurrentPerks, CharacterStats::greedyPerk); }
bool PlayerStateData::HasFirstStrikeModifier() const { return Holds(CurrentModifiers, 288666); }

bool PlayerStateData::AddItem(const ItemScriptable& item, PersistantItemData persistantItemData) {
    vec2 slot{0};
    auto fits = [&](const std::vector<ItemSerializableData>& items, ivec2 size) {
        return PlayerState::CheckIfCanAddItem(item, *ItemData::CreateInstance(size, items), slot);
    };
    // The backpack is tried only when the inventory is full, so slot belongs to the grid that took
    // the item.
    bool mainInventory = fits(Inventory, PlayerState::inventorySize);
    if (!mainInventory && !fits(backPack, PlayerState::backpackSize)) return false;

    persistantItemData.slot = slot;
    persistantItemData.currentUses = 0;
    // The states of the inventory's items come before those of the backpack's.
    size_t place = mainInventory ? std::min(Inventory.size(), itemPersistantData.size()) : itemPersistantData.size();
    // With two items in the inventory, one in the backpack and three states, a new inventory item
    // gets its state at index 2, before the backpack's. Appending it would give the backpack's
    // item the wrong state.
    itemPersistantData.insert(itemPersistantData.begin() + long(place), std::move(persistantItemData));
    (mainInventory ? Inventory : backPack).push_back(ItemSerializableData::Create(slot, item.ItemID));
    return true;
}

void PlayerStateData::MarkStartingCards() {
    for (auto& state : itemPersistantData) state.isStartingCard = true;
}

std::vector<WholeCard> PlayerStateData::CardsWithoutRoom() const {
    if (noSpacePendingItem == 0) return {};
    return noSpacePendingCards.empty() ? std::vector{WholeCard{noSpacePendingItem}} : noSpacePendingCards;
}

void PlayerStateData::WaitForRoom(const WholeCard& card) {
    // CardsWithoutRoom turns a lone number into a list first. If card 5 waits by number alone and
    // 7 arrives, the list becomes 5, 7 and the number stays 5.
    noSpacePendingCards = CardsWithoutRoom();
    noSpacePendingCards.push_back(card);
    noSpacePendingItem = noSpacePendingCards.front().id;
}

void PlayerStateData::StopWaitingForRoom(const WholeCard& card) {
    auto left = CardsWithoutRoom();
    if (auto found = std::ranges::find(left, card); found != left.end()) left.erase(found);
    noSpacePendingItem = left.empty() ? 0 : left.front().id;
    noSpacePendingCards = std::move(left);
}
