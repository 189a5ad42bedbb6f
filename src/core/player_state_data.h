// The saved record of one hero and the run that it is on. Shared wherever it is listed: the
// run in progress, a tower entry and the account see the same one.
#pragma once

#include "core/character_stats.h"
#include "core/item_records.h"
#include "core/map_event_data.h"
#include "core/map_records.h"
#include "core/player_derav_skin_selection.h"
#include "core/resources_data.h"
#include "core/run_kind.h"
#include "core/serializable_dictionary.h"

class ItemData;

// When the automatic battle fires the class skill.
struct AutoBattleSkillData {
    std::string conditionJson;

    REFLECTED(AutoBattleSkillData)
};

// Charge of the class skill.
struct SkillProgressRecord {
    float currentDamageProgress = 0;
    float maxDamageProgress = 0;
    bool exhausted = false;

    REFLECTED(SkillProgressRecord)
};

// What a battle plays on, and gives back when it is won.
struct HeroState {
    std::string id;
    std::string Class; // name of the PlayerClass; empty: no hero
    CharacterStats currentStats;
    float Gold = 0;
    int EXP = 0;
    float AbsorbEXP = 0;
    int AbsorbLevel = 0;
    std::vector<ItemSerializableData> Inventory;        // 3 x 2
    std::vector<ItemSerializableData> backPack;         // 3 x 3
    std::vector<PersistantItemData> itemPersistantData; // of the inventory's items, then of the backpack's
    std::vector<ivec2> ItemPriorityOrder;
    std::vector<int> CurrentPerks;
    std::vector<int> CurrentModifiers;
    SkillProgressRecord skillActivationProgress;
    AutoBattleSkillData AutoClassSkillData;
    PlayerDeravSkinSelection playerDeravSkinSelection;

    bool isChampion = false;
    bool isArena = false;
    bool isChallenge = false;
    bool IsDailyRun = false;
    bool IsCustomRun = false;
    std::string GameSeed;
    std::string TotalRunTime; // a time span as JSON text
    std::string DefeatedReason;
    bool hasResurrected = false;
    bool HasResurrectedGuardianAngelPerk = false;
    bool HasTakenDamage = false;
    bool HasTakenAnyCampfire = false;

    bool CameFromBattle = false;
    bool hasKey = false;
    std::string SavedEventData;
    SerializableDictionary<std::string, std::string> EventsMetadata;
    int EventTilesEncountered = 0;
    std::optional<::ShopData> ShopData;
    SerializableDictionary<std::string, int> FilledShops; // zone name + map level: tile of the shop

    // Choices that the player still has to make.
    bool pendingLevelUpSelection = false;
    int pendingLevelUpSelectionCount = 0;
    std::vector<int> pendingLevelUpPerkOptions;
    std::vector<int> pendingLevelUpEnergyOptions;
    bool hasReRolledPerksOnLevelUp = false;
    bool hasRerolledEnergiesOnLevelUp = false;
    std::vector<int> PendingPickPerkOptions;
    bool HasRerolledPickPerks = false;
    int pendingPerkSmithsHammerUpgradePopupCount = 0;
    int pendingEventCustomPerkID = 0;
    bool pendingItemRewardPick = false;
    std::vector<int> pendingItemRewardItemIDs;
    std::vector<int> pendingBattleItemRewardItemIDs;
    std::vector<PendingEnemyDropChanceSerializable> PendingBattlePotentialRewards;
    std::vector<NecronomiconCapturedSoulData> PendingNecronomiconTrappedSouls;

    RunKind Kind() const; // by the marks isChampion ... IsCustomRun, and for the tutorial by the class
    void SetKind(RunKind kind);
    const RunRules& Rules() const;
};

class PlayerStateData : public HeroState {
public:
    double eloRating = 0;
    std::vector<int> skinsIndexes;
    std::vector<int> completedTile;
    std::vector<int> pickpocketShopsTileIndexes;
    MapMemento mapData;
    std::optional<LastPopupOpened> lastPopupOpened;
    float afterBattleEventID = 0;
    int mapLevel = 0;
    int noSpacePendingItem = 0;                 // the first card that waits for room; 0: none does
    std::vector<WholeCard> noSpacePendingCards; // all of them; older saves have the number alone
    std::string zoneLevel;                      // asset name of the zone
    std::string currentMapData;
    std::vector<std::string> completedMaps;
    std::vector<std::string> enemiesSeen;
    std::vector<std::string> enemiesFighted;
    std::vector<MapEventData> CompletedEvents;
    int playerTileIndex = 0;
    std::string pendingRewardListType;
    ResourcesData resources;
    std::vector<int> PendingModifiersToSelect;
    std::vector<int> PendingModifiersListFrom;
    bool PendingNoCursesToSelect = false;
    bool HasRerolledModifiers = false;
    int pendingModifiersToRemove = 0;
    std::string lastItemUsed;

    REFLECTED(PlayerStateData)

    void AfterRead(); // what is absent was saved as a record of defaults

    bool HasPendingLevelUpSelection() const { return pendingLevelUpSelection || pendingLevelUpSelectionCount > 0; }
    bool HasGuardianAngelPerk() const;
    bool HasGreedyPerk() const;
    bool HasFirstStrikeModifier() const;
    void MarkAsCompleted(int tileIndex) { completedTile.push_back(tileIndex); }
    void MarkAsPickPocketed(int tileIndex) { pickpocketShopsTileIndexes.push_back(tileIndex); }
    void LeaveMap(); // forgets his map and all that he did there; the next one is made anew

    // Cards that the hero has got without having room for them, the oldest first.
    std::vector<WholeCard> CardsWithoutRoom() const;
    void WaitForRoom(const WholeCard& card);
    void StopWaitingForRoom(const WholeCard& card);

    void MarkStartingCards(); // he sets out with all that he has now

    // Puts an item into a saved hero's first free place, the inventory before the backpack.
    bool AddItem(const ItemScriptable& item, PersistantItemData persistantItemData);
};
