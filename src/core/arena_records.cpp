/*
 * Turns a run's hero into a build that can be stored, and files such builds by round in a fixed
 * number of places.
 */
#include "core/arena_records.h"

// Copies everything but playerName, which keeps its value.
void ArenaPlayerStateData::OverrideState(const PlayerStateData& state) {
    id = state.id;
    Class = state.Class;
    eloRating = state.eloRating;
    Inventory = state.Inventory;
    itemPersistantData = state.itemPersistantData;
    // Cuts surplus entries only: seven entries for five items become five, while three stay three.
    itemPersistantData.resize(std::min(itemPersistantData.size(), Inventory.size()));
    ItemPriorityOrder = state.ItemPriorityOrder;
    CurrentPerks = state.CurrentPerks;
    playerDeravSkinSelection = state.playerDeravSkinSelection;
    Level = state.currentStats.Level;
    EnergyDeckStored = state.currentStats.EnergyDeckStored;
    hasReRolledPerksOnLevelUp = state.hasReRolledPerksOnLevelUp;
    hasRerolledEnergiesOnLevelUp = state.hasRerolledEnergiesOnLevelUp;
}

bool ArenaRoundListMemento::File(ArenaSnapshot snapshot, int round) {
    if (arenaRoundMementos.size() < rounds) arenaRoundMementos.assign(rounds, {});
    // Rounds count from 0, so 0 to 9 are valid; at throws for others.
    auto& builds = arenaRoundMementos.at(size_t(round)).mementos;
    // A null pointer and a build without a class both count as free.
    auto free = std::find_if(builds.begin(), builds.end(), [](auto& build) { return !build || build->Class.empty(); });
    if (free != builds.end()) {
        *free = std::move(snapshot);
        return false;
    }
    std::rotate(builds.begin(), builds.end() - 1, builds.end());
    builds.front() = std::move(snapshot);
    return true;
}
