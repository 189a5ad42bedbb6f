// Turns heroes whose story has ended into champions of the tower and entries of the hall of fame.
// Callers save the account.
#pragma once

#include "core/run_mode_records.h"

class GameState;

class GameStateController {
public:
    static ::GameState& GameState(); // the account

    static void AddOrSaveChampion(const HeroRecord& champion); // nothing before the shrine is upgraded
    static void RemoveChampion(const PlayerStateData& champion);
    static void AddOrSaveHallOfFameDerav(const HeroRecord& slime, int towerDifficultyLevel, int totalResets);
};
