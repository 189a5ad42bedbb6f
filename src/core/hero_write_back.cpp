// How live heroes get into records: the run that is saved, and the builds that the arena keeps.
#include "battle/flow/victory_popup_data.h"
#include "classes/skill_activation_progress.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"

namespace {

// Answers whether the round was full: its oldest build has made room then.
bool File(ArenaRoundListMemento& list, ArenaSnapshot snapshot, int round) {
    // A list with too few rounds is rebuilt with empty ones, which drops the builds it held.
    if (list.arenaRoundMementos.size() < ArenaRoundListMemento::rounds)
        list.arenaRoundMementos.assign(ArenaRoundListMemento::rounds, {});
    // A negative round turns into a huge index, so at() throws for it as for one past the end.
    auto& builds = list.arenaRoundMementos.at(size_t(round)).mementos;
    // A missing build and one without a class both count as free places.
    auto free = std::find_if(builds.begin(), builds.end(), [](auto& build) { return !build || build->Class.empty(); });
    if (free != builds.end()) {
        *free = std::move(snapshot);
        return false;
    }
    // The last build comes to the front and is overwritten there, while the others move back one
    // place: A, B, C becomes C, A, B and then N, A, B.
    std::rotate(builds.begin(), builds.end() - 1, builds.end());
    builds.front() = std::move(snapshot);
    return true;
}

} // namespace

void SaveManager::OverridePlayerState(const PlayerState* state) {
    // A hero whose rules forbid saving leaves both the record and the save untouched.
    if (state && !state->Rules().isSaved) return;
    if (state && playerStateData && state->id != playerStateData->id) return;   // another hero has taken over meanwhile
    if (playerStateData || !state) OverridePlayerState(playerStateData, state); // else the run has ended meanwhile
    SavePlayerState();
}

// A null state drops the record. Otherwise the record is created when there is none, and an
// existing one stays the same object for whoever shares it.
void SaveManager::OverridePlayerState(HeroRecord& record, const PlayerState* state) {
    if (!state) {
        record = nullptr;
        return;
    }
    // The live grids, perks and modifiers must reach state->record first, or the copy below would
    // carry old ones.
    state->WriteObjects();
    if (!record) record = std::make_shared<PlayerStateData>();
    // A hero that plays on this very record is finished after WriteObjects. For another record
    // only the HeroState part is copied, and the rest of it keeps its values.
    if (record != state->record) static_cast<HeroState&>(*record) = *state->record;
}

// Takes over the build field by field. The snapshot's id, rating and reroll flags are not written,
// so an existing snapshot keeps its own.
void SaveManager::OverridePlayerState(ArenaSnapshot& record, const PlayerState* state) {
    if (!state) {
        record = nullptr;
        return;
    }
    state->WriteObjects();
    if (!record) record = std::make_shared<ArenaPlayerStateData>();
    auto& hero = *state->record;
    record->playerDeravSkinSelection = hero.playerDeravSkinSelection;
    record->Class = hero.Class;
    record->Inventory = hero.Inventory;
    record->Level = hero.currentStats.Level;
    record->EnergyDeckStored = hero.currentStats.EnergyDeckStored;
    record->itemPersistantData = hero.itemPersistantData;
    record->CurrentPerks = hero.CurrentPerks;
    record->ItemPriorityOrder = hero.ItemPriorityOrder;
}

// The rewards are added before the snapshot is written. Without a state there is nobody to reward,
// and the arena's hero is cleared.
void SaveManager::OverrideArenaPlayerState(PlayerState* state, const VictoryPopupData& victory) {
    if (state) {
        state->EXP += victory.earnedExp;
        state->Gold += victory.earnedGold;
    }
    OverridePlayerState(GameState->arenaState.playerStateData, state);
}

void SaveManager::AddEnemyPlayerDataRound(ArenaSnapshot data, int round) {
    File(GameState->arenaRoundEnemies, std::move(data), round);
}

void SaveManager::AddPlayerDataRound(const PlayerStateData& data, int round) {
    auto snapshot = std::make_shared<ArenaPlayerStateData>();
    snapshot->OverrideState(data);
    // Saves here only when a full round had to give up a build; one that found a free place stays
    // in memory until something else saves.
    if (File(GameState->arenaRoundPlayerInventories, std::move(snapshot), round)) SaveArenaInventories();
}

void ArenaPlayerStateData::OverrideState(const PlayerStateData& state) {
    id = state.id;
    Class = state.Class;
    eloRating = state.eloRating;
    Inventory = state.Inventory;
    itemPersistantData = state.itemPersistantData;
    // The states list the inventory's items first and the backpack's after them, and a snapshot
    // has no backpack. With 3 items in the inventory and 2 in the backpack, 5 states are cut to 3.
    itemPersistantData.resize(std::min(itemPersistantData.size(), Inventory.size()));
    ItemPriorityOrder = state.ItemPriorityOrder;
    CurrentPerks = state.CurrentPerks;
    playerDeravSkinSelection = state.playerDeravSkinSelection;
    Level = state.currentStats.Level;
    EnergyDeckStored = state.currentStats.EnergyDeckStored;
    hasReRolledPerksOnLevelUp = state.hasReRolledPerksOnLevelUp;
    hasRerolledEnergiesOnLevelUp = state.hasRerolledEnergiesOnLevelUp;
}

// Works on the record alone, without live grids, and returns false with nothing changed when
// neither grid has room.
bool PlayerStateData::AddItem(const ItemScriptable& item, PersistantItemData persistantItemData) {
    vec2 slot{0};
    auto fits = [&](const std::vector<ItemSerializableData>& items, ivec2 size) {
        return PlayerState::CheckIfCanAddItem(item, *ItemData::CreateInstance(size, items), slot);
    };
    // The inventory is tried first. A failed search leaves slot as it was, so it ends up as the
    // place in the grid that had room.
    bool mainInventory = fits(Inventory, PlayerState::inventorySize);
    if (!mainInventory && !fits(backPack, PlayerState::backpackSize)) return false;

    persistantItemData.slot = slot;
    persistantItemData.currentUses = 0;
    // The states of the inventory's items come before those of the backpack's.
    size_t place = mainInventory ? std::min(Inventory.size(), itemPersistantData.size()) : itemPersistantData.size();
    // With 3 inventory items and 2 in the backpack the new state goes to index 3, ahead of the
    // backpack's two. The place is worked out before the item is added to its list, since that
    // changes the size.
    itemPersistantData.insert(itemPersistantData.begin() + long(place), std::move(persistantItemData));
    (mainInventory ? Inventory : backPack).push_back(ItemSerializableData::Create(slot, item.ItemID));
    return true;
}

// An id of 0 means that nothing waits. An id without a list of cards stands for one unused card of
// that item.
std::vector<WholeCard> PlayerStateData::CardsWithoutRoom() const {
    if (noSpacePendingItem == 0) return {};
    return noSpacePendingCards.empty() ? std::vector{WholeCard{noSpacePendingItem}} : noSpacePendingCards;
}

void PlayerStateData::WaitForRoom(const WholeCard& card) {
    // Turns a lone id into a card in the list first, so that it isn't lost when the new card joins
    // it.
    noSpacePendingCards = CardsWithoutRoom();
    noSpacePendingCards.push_back(card);
    noSpacePendingItem = noSpacePendingCards.front().id;
}

void PlayerStateData::StopWaitingForRoom(const WholeCard& card) {
    auto left = CardsWithoutRoom();
    // Removes one card that is equal in all its fields, so a twin goes on waiting.
    if (auto found = std::ranges::find(left, card); found != left.end()) left.erase(found);
    // The id follows the front of the list: with 5 and 8 waiting, removing 5 leaves 8, and
    // removing that leaves 0.
    noSpacePendingItem = left.empty() ? 0 : left.front().id;
    noSpacePendingCards = std::move(left);
}
