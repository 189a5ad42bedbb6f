#include "core/arena_records.h"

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
