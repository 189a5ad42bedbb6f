// Saved records of the arena.
#pragma once

#include "core/player_state_data.h"

// A hero's build as others fight it. One without a class is an empty place.
struct ArenaPlayerStateData {
    std::string id;
    std::string playerName;
    bool hasReRolledPerksOnLevelUp = false;
    bool hasRerolledEnergiesOnLevelUp = false;
    double eloRating = 0;
    std::string Class;
    int Level = 0;
    std::vector<EnergyType> EnergyDeckStored;
    std::vector<ItemSerializableData> Inventory;
    std::vector<PersistantItemData> itemPersistantData;
    std::vector<ivec2> ItemPriorityOrder;
    std::vector<int> CurrentPerks;
    PlayerDeravSkinSelection playerDeravSkinSelection;

    REFLECTED(ArenaPlayerStateData)

    void OverrideState(const PlayerStateData& state); // a snapshot of a run's hero
};
using ArenaSnapshot = std::shared_ptr<ArenaPlayerStateData>;

struct ArenaRoundMemento {
    static constexpr size_t slots = 3;
    std::vector<ArenaSnapshot> mementos = std::vector<ArenaSnapshot>(slots);

    REFLECTED(ArenaRoundMemento)
    void AfterRead();
};
struct ArenaRoundListMemento {
    static constexpr size_t rounds = 10;
    std::vector<ArenaRoundMemento> arenaRoundMementos;

    REFLECTED(ArenaRoundListMemento)

    // Answers whether the round was full: its oldest build has made room then.
    bool File(ArenaSnapshot snapshot, int round);
};

struct ArenaRoundResult {
    double enemyElo = 0;
    bool hasWon = false;

    REFLECTED(ArenaRoundResult)
};

// An offer of the arena's shop.
struct ArenaItemData {
    int ItemID = 0;
    std::string PersistantMetadata;

    REFLECTED(ArenaItemData)
};

struct ArenaWinRateState {
    int totalRuns = 0, roundWins = 0, roundLosses = 0;

    REFLECTED(ArenaWinRateState)
};

// The arena run in progress.
struct ArenaState {
    HeroRecord playerStateData;
    ArenaSnapshot currentEnemy;
    std::vector<ArenaItemData> savedShopData;
    std::vector<ArenaItemData> frozenItemsData;
    bool isRanked = false;
    std::string seed;
    int arenaLevel = 0;
    int arenaDefeats = 0;
    int arenaHPUpgradeLevel = 0;
    std::vector<ArenaRoundResult> enemyResults;
    bool hasCheated = false;
    int reRollTimes = 0;

    REFLECTED(ArenaState)
    void AfterRead();
};
