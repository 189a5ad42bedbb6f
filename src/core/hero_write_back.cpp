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

template <class T> std::vector<int> Ids(const std::vector<Shared<T>>& definitions, const char* complaint) {
    std::vector<int> ids;
    for (auto& definition : definitions)
        if (definition) ids.push_back(definition->ID);
    if (ids.size() < definitions.size()) Log::Error(complaint);
    return ids;
}
std::vector<int> PerkIds(const PlayerState& state) {
    return Ids(state.baseStats.allCurrentPerks, "User had a null in their perk list");
}

std::vector<PersistantItemData> ItemStates(const PlayerState& state) {
    auto states = state.currentInventory->CopyOfStates(), inBackpack = state.currentBackpack->CopyOfStates();
    states.insert(states.end(), inBackpack.begin(), inBackpack.end());
    return states;
}

// What every record of a hero takes over.
void Write(PlayerStateData& record, const PlayerState& state) {
    record.Class = state.playerClass;
    record.currentStats = state.baseStats;
    record.CurrentPerks = PerkIds(state);
    record.CurrentModifiers = Ids(state.AllModifiers, "User had a null in their modifier list");
    record.Inventory = state.currentInventory->itemData;
    record.backPack = state.currentBackpack->itemData;
    record.itemPersistantData = ItemStates(state);
    record.ItemPriorityOrder = state.currentInventory->OrderSlots;
    record.EXP = state.EXP;
    record.Gold = state.Gold;
    record.AbsorbEXP = state.AbsorbEXP;
    record.AbsorbLevel = state.AbsorbLvl;
    record.skillActivationProgress = *state.skillProgress;
    record.AutoClassSkillData = state.AutoClassSkillData;
    record.playerDeravSkinSelection = state.PlayerDeravSkinSelection;
    record.hasResurrected = state.hasResurrected;
    record.pendingLevelUpSelection = state.PendingLevelUpSelection;
    record.pendingLevelUpSelectionCount = state.PendingLevelUpSelectionCount;
    record.pendingLevelUpPerkOptions = state.PendingLevelUpPerkOptions;
    record.pendingLevelUpEnergyOptions = state.PendingLevelUpEnergyOptions;
    record.hasReRolledPerksOnLevelUp = state.HasReRolledPerksOnLevelUp;
    record.hasRerolledEnergiesOnLevelUp = state.HasRerolledEnergiesOnLevelUp;
    record.pendingBattleItemRewardItemIDs = state.PendingBattleRewardsPickItemOptions;
    record.pendingPerkSmithsHammerUpgradePopupCount = state.PendingPerkSmithsHammerUpgradePopupCount;
    record.PendingPickPerkOptions = state.PendingPickPerkOptions;
    record.HasRerolledPickPerks = state.HasRerolledPickPerks;
    record.PendingBattlePotentialRewards = state.PendingBattlePotentialRewards;
    record.HasTakenDamage = state.HasTakenDamage;
    record.HasTakenAnyCampfire = state.HasTakenAnyCampfire;
    record.HasResurrectedGuardianAngelPerk = state.HasResurrectedGuardianAngelPerk;
    record.EventTilesEncountered = state.EventTilesEncountered;
    record.EventsMetadata = state.EventsMetadata;
    record.DefeatedReason = state.DefeatedReason;
    record.GameSeed = state.GameSeed;
    record.IsDailyRun = state.IsDailyRun;
    record.TotalRunTime = state.TotalRunTime;
}

// Answers whether the round was full: its oldest build has made room then.
bool File(ArenaRoundListMemento& list, ArenaSnapshot snapshot, int round) {
    if (list.arenaRoundMementos.size() < ArenaRoundListMemento::rounds)
        list.arenaRoundMementos.assign(ArenaRoundListMemento::rounds, {});
    auto& builds = list.arenaRoundMementos.at(size_t(round)).mementos;
    auto free = std::find_if(builds.begin(), builds.end(), [](auto& build) { return !build || build->Class.empty(); });
    if (free != builds.end()) {
        *free = std::move(snapshot);
        return false;
    }
    std::rotate(builds.begin(), builds.end() - 1, builds.end());
    builds.front() = std::move(snapshot);
    return true;
}

} // namespace

void SaveManager::OverridePlayerState(const PlayerState* state) {
    if (!state) playerStateData = nullptr;
    else if (!playerStateData) return; // the run has ended meanwhile
    else {
        auto& record = *playerStateData;
        Write(record, *state);
        record.hasKey = state->hasKey;
        record.isChampion = state->isChampion;
        record.isArena = state->isArena;
        record.IsCustomRun = state->IsCustomRun;
        record.ShopData = state->ShopData;
        record.FilledShops = state->FilledShops;
        record.SavedEventData = state->SavedEventData;
        record.pendingItemRewardPick = state->PendingPickItemReward;
        record.pendingItemRewardItemIDs = state->PendingPickItemRewardOptions;
        record.pendingEventCustomPerkID = state->PendingEventCustomPerkID;
        record.PendingNecronomiconTrappedSouls = state->PendingNecronomiconTrappedSouls;
    }
    SavePlayerState();
}

void SaveManager::OverridePlayerState(HeroRecord& record, const PlayerState* state) {
    if (!state) {
        record = nullptr;
        return;
    }
    if (!record) record = std::make_shared<PlayerStateData>();
    Write(*record, *state);
}

void SaveManager::OverridePlayerState(ArenaSnapshot& record, const PlayerState* state) {
    if (!state) {
        record = nullptr;
        return;
    }
    if (!record) record = std::make_shared<ArenaPlayerStateData>();
    record->playerDeravSkinSelection = state->PlayerDeravSkinSelection;
    record->Class = state->playerClass;
    record->Inventory = state->currentInventory->itemData;
    record->Level = state->baseStats.Level;
    record->EnergyDeckStored = state->baseStats.EnergyDeckStored;
    record->itemPersistantData = ItemStates(*state);
    record->CurrentPerks = PerkIds(*state);
    record->ItemPriorityOrder = state->currentInventory->OrderSlots;
}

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
    if (File(GameState->arenaRoundPlayerInventories, std::move(snapshot), round)) SaveArenaInventories();
}

void ArenaPlayerStateData::OverrideState(const PlayerStateData& state) {
    id = state.id;
    Class = state.Class;
    eloRating = state.eloRating;
    Inventory = state.Inventory;
    itemPersistantData = state.itemPersistantData;
    itemPersistantData.resize(std::min(itemPersistantData.size(), Inventory.size()));
    ItemPriorityOrder = state.ItemPriorityOrder;
    CurrentPerks = state.CurrentPerks;
    playerDeravSkinSelection = state.playerDeravSkinSelection;
    Level = state.currentStats.Level;
    EnergyDeckStored = state.currentStats.EnergyDeckStored;
    hasReRolledPerksOnLevelUp = state.hasReRolledPerksOnLevelUp;
    hasRerolledEnergiesOnLevelUp = state.hasRerolledEnergiesOnLevelUp;
}

bool PlayerStateData::AddItem(const ItemScriptable& item, PersistantItemData persistantItemData) {
    vec2 slot{0};
    auto fits = [&](const std::vector<ItemSerializableData>& items, ivec2 size) {
        return PlayerState::CheckIfCanAddItem(item, *ItemData::CreateInstance(size, items), slot);
    };
    bool mainInventory = fits(Inventory, PlayerState::inventorySize);
    if (!mainInventory && !fits(backPack, PlayerState::backpackSize)) return false;

    persistantItemData.slot = slot;
    persistantItemData.currentUses = 0;
    // The states of the inventory's items come before those of the backpack's.
    size_t place = mainInventory ? std::min(Inventory.size(), itemPersistantData.size()) : itemPersistantData.size();
    itemPersistantData.insert(itemPersistantData.begin() + long(place), std::move(persistantItemData));
    (mainInventory ? Inventory : backPack).push_back(ItemSerializableData::Create(slot, item.ItemID));
    return true;
}
