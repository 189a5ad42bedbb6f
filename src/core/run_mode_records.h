// Saved records of the tower, the hall of fame, the daily run and custom runs.
#pragma once

#include "core/player_state_data.h"

// A champion's climb.
struct TowerState {
    std::vector<int> VisitedNodes;
    HeroRecord Champion;
    std::string TowerMapGenerationVersion;
    bool Initialized = false;
    int MapSeed = 0;
    int CurrentFloor = 0;
    int TowerDifficultyLevel = 0;
    int TotalResets = 0;
    std::vector<int> AcknowledgedNodifiersFloors;

    REFLECTED(TowerState)
};

struct HallOfFameState {
    HeroRecord Champion;
    bool favorite = false;
    bool hidden = false;
    int TowerDifficultyLevel = 0;
    int TotalResets = 0;

    REFLECTED(HallOfFameState)
};

// One seeded run.
struct CustomRunStateData {
    HeroRecord RunData;

    REFLECTED(CustomRunStateData)
};
using RunsBySeed = SerializableDictionary<std::string, CustomRunStateData>;

struct CustomRunStates {
    RunsBySeed CustomRunsStatesBySeed;                    // last started
    RunsBySeed CompletedRunsStatesBySeed;                 // the best that ended
    std::vector<std::string> PlayedCustomRunStatesBySeed; // words that have paid for a loss, those of days included

    REFLECTED(CustomRunStates)
};

struct DailyRunState {
    RunsBySeed LatestDailyRunStatesBySeed;
    RunsBySeed BestTimeWonDailyRunStatesBySeed;
    std::vector<std::string> PlayedDailyRunStatesBySeed;

    REFLECTED(DailyRunState)
};

// What a seed text makes of a run.
struct CustomRunData {
    std::string Seed, ClassName, ZoneName;
    int InitialInventoryIndex = 0;

    REFLECTED(CustomRunData)
};
