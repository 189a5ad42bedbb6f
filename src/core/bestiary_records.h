// What the player has met, as the account keeps it. Dates are JSON texts of the local time.
#pragma once

#include "core/serializable_dictionary.h"

struct BestiaryLoreQuestState {
    std::string ClaimedTimeDateJSON, CompletedTimeDateJSON;
    int CurrentProgress = 0;
    bool IsCompleted = false, WasClaimed = false, HasSeenByTheUser = false;

    REFLECT(BestiaryLoreQuestState, void, ClaimedTimeDateJSON, CompletedTimeDateJSON, CurrentProgress, IsCompleted,
            WasClaimed, HasSeenByTheUser)
};
using LoreQuestStates = SerializableDictionary<std::string, BestiaryLoreQuestState>;

struct BestiaryZoneInfoGameStateData {
    int Runs = 0, Wins = 0;
    REFLECT(BestiaryZoneInfoGameStateData, void, Runs, Wins)
};
struct BestiaryAdventureGameStateData {
    SerializableDictionary<std::string, BestiaryZoneInfoGameStateData> AllBestiaryZoneGameStateDataByZoneMap;
    REFLECT(BestiaryAdventureGameStateData, void, AllBestiaryZoneGameStateDataByZoneMap)
};
struct BestiaryAdventureEnemyGameState {
    LoreQuestStates LoreQuestStatesByQuestID;
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenEnemySheet = false;
    int KillCount = 0;

    REFLECT(BestiaryAdventureEnemyGameState, void, LoreQuestStatesByQuestID, FirstAcknowledgedDateTimeJSON, IsKnown,
            HasSeenEnemySheet, KillCount)
};
struct BestiaryAdventureZonesGameState {
    SerializableDictionary<std::string, BestiaryAdventureGameStateData> AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    SerializableDictionary<std::string, BestiaryAdventureEnemyGameState> EnemiesDatabaseByEnemyIDMap;

    REFLECT(BestiaryAdventureZonesGameState, void, AllBestiaryZoneGameStateDataByZoneGroupNameMap,
            EnemiesDatabaseByEnemyIDMap)
};

struct BestiaryClassState {
    LoreQuestStates LoreQuestStatesByQuestID;
    bool HasSeenClassSheet = false;
    REFLECT(BestiaryClassState, void, LoreQuestStatesByQuestID, HasSeenClassSheet)
};
struct BestiaryClassesZonesGameState {
    SerializableDictionary<std::string, BestiaryClassState> ClassStatesByClassType;
    REFLECT(BestiaryClassesZonesGameState, void, ClassStatesByClassType)
};

struct BestiaryPerkState {
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenPerk = false;
    REFLECT(BestiaryPerkState, void, FirstAcknowledgedDateTimeJSON, IsKnown, HasSeenPerk)
};
struct BestiaryPerksZonesGameState {
    SerializableDictionary<std::string, BestiaryPerkState> PerksStateByPerkID;
    REFLECT(BestiaryPerksZonesGameState, void, PerksStateByPerkID)
};

struct BestiaryItemState {
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenItem = false;
    REFLECT(BestiaryItemState, void, FirstAcknowledgedDateTimeJSON, IsKnown, HasSeenItem)
};
struct BestiaryItemsZonesGameState {
    SerializableDictionary<std::string, BestiaryItemState> ItemsStateByItemID;
    REFLECT(BestiaryItemsZonesGameState, void, ItemsStateByItemID)
};

struct BestiaryGameState {
    ::BestiaryAdventureZonesGameState BestiaryAdventureZonesGameState;
    BestiaryClassesZonesGameState BestiaryClassesGameState;
    BestiaryPerksZonesGameState BestiaryPerksGameState;
    BestiaryItemsZonesGameState BestiaryItemsGameState;

    REFLECT(BestiaryGameState, void, BestiaryAdventureZonesGameState, BestiaryClassesGameState, BestiaryPerksGameState,
            BestiaryItemsGameState)
};
