// The saved record of the whole account: everything that outlives a run.
#pragma once

#include "core/arena_records.h"
#include "core/bestiary_records.h"
#include "core/city_records.h"
#include "core/run_mode_records.h"
#include "core/town_hall_upgrades.h"

// The look chosen for each class, by the name of the class.
struct CosmeticsState {
    SerializableDictionary<std::string, PlayerDeravSkinSelection> ShrineCosmeticsByClassTypeMap;
    SerializableDictionary<std::string, PlayerDeravSkinSelection> ArenaCosmeticsByClassTypeMap;

    REFLECTED(CosmeticsState)
};

// An unlocked skin and its unlocked styles.
struct SkinState {
    std::vector<int> styleIndexUnlocks;
    REFLECTED(SkinState)
};

// A gift that waits to be claimed.
struct GiftMessage {
    std::string itemId;
    std::string rewardType;
    int amount = 0;
    bool hasClaimed = false;
    bool gameState = false; // for the account; else for the story's run, if one is under way
    std::string giftID;

    REFLECTED(GiftMessage)
};

class GameState {
public:
    static constexpr const char* minimumDate = "01/01/0001 00:00:00";

    ::DailyRunState DailyRunState;
    ::CustomRunStates CustomRunStates;
    ::PetsState PetsState;
    ::CosmeticsState CosmeticsState;
    ::BestiaryGameState BestiaryGameState;
    GameQuestsState QuestsState;
    float Gold = 0;
    ::ArmoryUpgrades ArmoryUpgrades;
    ::TownHallUpgrades TownHallUpgrades;
    std::vector<int> TutorialsCompleted;
    int totalRuns = 0;
    int totalRunsCompleted = 0;
    bool thiefUnlocked = false;
    bool sorcererUnlocked = false;
    bool alchemistUnlocked = false;
    bool berserkerUnlocked = false;
    bool bardUnlocked = false;
    bool PaladinUnlocked = false;
    bool NecromancerUnlocked = false;
    std::vector<int> villageStatesUnlocked;
    std::vector<std::string> zonesCompleted;
    ResourcesData resources;
    std::vector<HeroRecord> summonedSlimesByClass;
    std::vector<HeroRecord> champions; // of older versions
    std::vector<HallOfFameState> HallOfFameSlimes;
    std::vector<TowerState> AllTowerStates;
    std::string PlayerArenaName;
    HeroRecord currentDeravState;             // of the story run in progress
    std::vector<std::string> unlockedSkinIDs; // of older versions
    SerializableDictionary<std::string, SkinState> unlockedSkinDictonary;
    std::vector<std::string> seenStylistIDs;
    std::string lastUpdateDate;
    std::string totalPlayTime;
    std::string stateCreationDate;
    std::string stateVersion;
    std::string createdFromDeviceUID;
    std::string lastDailyRewardClaimTime = minimumDate;
    bool MigratedTowerState = false;
    std::string lastDailyChallengeAppearTime = minimumDate;
    int challengeIndex = 0;
    int lastChallengeCompleted = 0;
    int dailyRewardIndexToClaim = 0;
    std::vector<int> ChallengesCompleted;
    double currentElo = 0;
    float totalWins = 0;
    float totalLoses = 0;
    ArenaState arenaState;
    double bestEloReached = 0;
    std::string currentLeaderboardVersion;
    bool hasJoinedToLeague = false;
    bool MigratedArenaState = false;
    SerializableDictionary<std::string, ArenaWinRateState> currentArenaWinRateState;
    SerializableDictionary<std::string, ArenaWinRateState> bestArenaWinRateState;
    SerializableDictionary<std::string, ArenaWinRateState> PendingWinRateStates;
    double pendingElo = 0;
    ArenaRoundListMemento arenaRoundEnemies;
    ArenaRoundListMemento arenaRoundPlayerInventories;
    int LastTowerStateSelectedIndex = 0;
    std::vector<std::string> ClaimedGiftsIds;
    int TotalAlertedReports = 0;
    std::string currentSummonedPetID;

    REFLECTED(GameState)

    void AfterRead(); // what is absent was saved as a record of defaults

    // Every place that holds a hero who can still be played or looked at; never one without a hero.
    std::vector<HeroRecord*> HeroesUnderWay(); // on a run that goes on
    std::vector<HeroRecord*> AllHeroes();

    void SetElo(float newElo) { currentElo = std::max(double(newElo), 10.0); }
    void AddElo(float eloToAdd) { currentElo = std::max(currentElo + double(eloToAdd), 10.0); }
};
