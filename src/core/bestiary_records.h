// What the player has met, as the account keeps it. Dates are JSON texts of the local time.
#pragma once

#include "core/serializable_dictionary.h"

// Keeps bestiary progress as nested records found by string keys, with no logic of their own. The
// root, BestiaryGameState, branches into adventure zones with their enemies, classes, perks and
// items, while enemies and classes also carry a map of lore quest states. A default-constructed
// record stands for something not yet known, seen, completed or claimed.
struct BestiaryLoreQuestState {
    std::string ClaimedTimeDateJSON, CompletedTimeDateJSON;
    int CurrentProgress = 0;
    // Nothing in the struct ties these flags to each other or to CurrentProgress, so code that
    // changes one has to keep the rest in step.
    bool IsCompleted = false, WasClaimed = false, HasSeenByTheUser = false;

    REFLECTED(BestiaryLoreQuestState)
};
using LoreQuestStates = SerializableDictionary<std::string, BestiaryLoreQuestState>;

struct BestiaryZoneInfoGameStateData {
    int Runs = 0, Wins = 0;
    REFLECTED(BestiaryZoneInfoGameStateData)
};
struct BestiaryAdventureGameStateData {
    // Second level of a two-level map: a zone's runs and wins are reached through its group's name
    // first, then through the zone.
    SerializableDictionary<std::string, BestiaryZoneInfoGameStateData> AllBestiaryZoneGameStateDataByZoneMap;
    REFLECTED(BestiaryAdventureGameStateData)
};
struct BestiaryAdventureEnemyGameState {
    LoreQuestStates LoreQuestStatesByQuestID;
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenEnemySheet = false;
    int KillCount = 0;

    REFLECTED(BestiaryAdventureEnemyGameState)
};
struct BestiaryAdventureZonesGameState {
    SerializableDictionary<std::string, BestiaryAdventureGameStateData> AllBestiaryZoneGameStateDataByZoneGroupNameMap;
    SerializableDictionary<std::string, BestiaryAdventureEnemyGameState> EnemiesDatabaseByEnemyIDMap;

    REFLECTED(BestiaryAdventureZonesGameState)
};

struct BestiaryClassState {
    LoreQuestStates LoreQuestStatesByQuestID;
    bool HasSeenClassSheet = false;
    REFLECTED(BestiaryClassState)
};
struct BestiaryClassesZonesGameState {
    // Keyed by text rather than by PlayerClass, so a lookup has to build the same string that was
    // used to store the entry.
    SerializableDictionary<std::string, BestiaryClassState> ClassStatesByClassType;
    REFLECTED(BestiaryClassesZonesGameState)
};

struct BestiaryPerkState {
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenPerk = false;
    REFLECTED(BestiaryPerkState)
};
struct BestiaryPerksZonesGameState {
    SerializableDictionary<std::string, BestiaryPerkState> PerksStateByPerkID;
    REFLECTED(BestiaryPerksZonesGameState)
};

struct BestiaryItemState {
    std::string FirstAcknowledgedDateTimeJSON;
    bool IsKnown = false, HasSeenItem = false;
    REFLECTED(BestiaryItemState)
};
struct BestiaryItemsZonesGameState {
    SerializableDictionary<std::string, BestiaryItemState> ItemsStateByItemID;
    REFLECTED(BestiaryItemsZonesGameState)
};

// The first member bears the name of its own type, so the type needs the leading ::, or the name
// would change its meaning within the struct.
struct BestiaryGameState {
    ::BestiaryAdventureZonesGameState BestiaryAdventureZonesGameState;
    BestiaryClassesZonesGameState BestiaryClassesGameState;
    BestiaryPerksZonesGameState BestiaryPerksGameState;
    BestiaryItemsZonesGameState BestiaryItemsGameState;

    REFLECTED(BestiaryGameState)
};
