/*
 * Strips a finished run from a hero's record and puts that same shared record into one of the
 * account's lists, so other holders of it see the reset too. A champion enters the tower only once
 * the shrine is upgraded, replaces the entry with its id and unlocks the endless tower. The hall
 * of fame has no such condition and takes repeated entries.
 */
#include "core/game_state_controller.h"

#include "core/account.h"

namespace {

void ResetRun(PlayerStateData& hero) {
    hero.mapLevel = 0;
    hero.completedTile.clear();
    hero.completedMaps.clear();
    hero.enemiesSeen.clear();
    hero.enemiesFighted.clear();
    hero.FilledShops.Clear();
    hero.pickpocketShopsTileIndexes.clear();
    hero.lastPopupOpened.reset();
    // A hero who fell has no health left, so he is filled up to his maximum.
    hero.currentStats.CurrentHP = hero.currentStats.MaxHP();
    hero.SetKind(RunKind::Tower);
}

} // namespace

GameState& GameStateController::GameState() { return Account(); }

void GameStateController::AddOrSaveChampion(const HeroRecord& champion) {
    auto& account = GameState();
    if (!account.TownHallUpgrades.isShrineUpgraded()) return;
    RemoveChampion(*champion);
    ResetRun(*champion);
    champion->PendingModifiersToSelect.clear();
    account.AllTowerStates.push_back(
        {.Champion = champion, .TowerMapGenerationVersion = GameManager::CurrentTowerMapGenerationVersion});
    account.TownHallUpgrades.isEndlessTowerUnlocked = true;
}

void GameStateController::RemoveChampion(const PlayerStateData& champion) {
    auto& towers = GameState().AllTowerStates;
    auto found = std::find_if(towers.begin(), towers.end(),
                              [&](auto& tower) { return tower.Champion && tower.Champion->id == champion.id; });
    // Erases the first match; an unknown id changes nothing.
    if (found != towers.end()) towers.erase(found);
}

void GameStateController::AddOrSaveHallOfFameDerav(const HeroRecord& slime, int towerDifficultyLevel, int totalResets) {
    ResetRun(*slime);
    GameState().HallOfFameSlimes.push_back(
        {.Champion = slime, .TowerDifficultyLevel = towerDifficultyLevel, .TotalResets = totalResets});
}
