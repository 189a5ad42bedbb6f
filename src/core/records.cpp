// What the saved records know of themselves.
#include "core/arena_records.h"
#include "core/bestiary_records.h"
#include "core/character_stats.h"
#include "core/city_records.h"
#include "core/game_state.h"
#include "core/item_records.h"
#include "core/map_event_data.h"
#include "core/map_records.h"
#include "core/player_derav_skin_selection.h"
#include "core/player_state_data.h"
#include "core/resources_data.h"
#include "core/run_mode_records.h"
#include "core/town_hall_upgrades.h"

// Names the fields of the saved records and puts the records in order once they have been read.
// HeroState has no field list of its own; its fields stand in that of PlayerStateData. The
// AfterRead methods make sure that a hero without a class doesn't pass for a real one: single
// fields and arena slots become null, while lists and dictionaries lose the whole entry.
// HeroesUnderWay and AllHeroes then collect the places where the account keeps its heroes. They
// leave out null records but don't look at the class, so that part rests on the cleaning done
// after reading.
REFLECTION(TownHallUpgrades, void, PurchasedUpgrades, isTownHallUpgraded, isEndlessTowerUnlocked, isStylistUnlocked,
           maxTowerDifficultyLevelUnlocked)

REFLECTION(TowerState, void, VisitedNodes, Champion, TowerMapGenerationVersion, Initialized, MapSeed, CurrentFloor,
           TowerDifficultyLevel, TotalResets, AcknowledgedNodifiersFloors)
REFLECTION(HallOfFameState, void, Champion, favorite, hidden, TowerDifficultyLevel, TotalResets)
REFLECTION(CustomRunStateData, void, RunData)
REFLECTION(CustomRunStates, void, CustomRunsStatesBySeed, CompletedRunsStatesBySeed, PlayedCustomRunStatesBySeed)
REFLECTION(DailyRunState, void, LatestDailyRunStatesBySeed, BestTimeWonDailyRunStatesBySeed, PlayedDailyRunStatesBySeed)
REFLECTION(CustomRunData, void, Seed, ClassName, ZoneName, InitialInventoryIndex)

REFLECTION(ResourceAmountData, void, resourceType, amount)
REFLECTION(ResourcesData, void, resourcesMap)

REFLECTION(AutoBattleSkillData, void, conditionJson)
REFLECTION(SkillProgressRecord, void, currentDamageProgress, maxDamageProgress, exhausted)
REFLECTION(PlayerStateData, void, id, eloRating, Class, currentStats, skinsIndexes, SavedEventData, hasKey,
           CameFromBattle, ShopData, completedTile, pickpocketShopsTileIndexes, PendingBattlePotentialRewards, mapData,
           lastPopupOpened, afterBattleEventID, mapLevel, pendingPerkSmithsHammerUpgradePopupCount,
           pendingEventCustomPerkID, noSpacePendingItem, noSpacePendingCards, zoneLevel, currentMapData, completedMaps,
           enemiesSeen, enemiesFighted, CompletedEvents, EventsMetadata, playerTileIndex, Gold, EXP,
           pendingLevelUpSelection, pendingLevelUpSelectionCount, pendingLevelUpPerkOptions,
           pendingLevelUpEnergyOptions, hasReRolledPerksOnLevelUp, hasRerolledEnergiesOnLevelUp, pendingItemRewardPick,
           HasTakenDamage, HasTakenAnyCampfire, EventTilesEncountered, pendingItemRewardItemIDs,
           pendingBattleItemRewardItemIDs, pendingRewardListType, resources, AbsorbEXP, AbsorbLevel, Inventory,
           backPack, itemPersistantData, ItemPriorityOrder, AutoClassSkillData, CurrentPerks, CurrentModifiers,
           PendingModifiersToSelect, PendingModifiersListFrom, PendingNoCursesToSelect, HasRerolledModifiers,
           pendingModifiersToRemove, HasRerolledPickPerks, PendingPickPerkOptions, skillActivationProgress,
           playerDeravSkinSelection, lastItemUsed, hasResurrected, isChampion, isArena, isChallenge,
           HasResurrectedGuardianAngelPerk, FilledShops, DefeatedReason, GameSeed, IsDailyRun, IsCustomRun,
           TotalRunTime, PendingNecronomiconTrappedSouls)

REFLECTION(PlayerDeravSkinSelection, void, isNPC, bodyID, bodyColorID, faceAccessoryID, headgearID, headgearStyle,
           faceAccesoryStyle)

REFLECTION(MapTileMemento, void, id, data, seed, type)
REFLECTION(MapMemento, void, tilesData)
REFLECTION(MapEventRequirement, void, eventName, decision)
REFLECTION(LastPopupOpened, void, type, popupName, eventID, enemyName, allyID)
REFLECTION(ShopData, void, allItemIDs)

REFLECTION(MapEventData, void, eventName, eventID, canBeRepeatead, mainEvent, eventsRequirements, metaEventRequirements,
           decisionMade)

REFLECTION(ItemSerializableData, void, ItemName, slot, id)
REFLECTION(PersistantItemData, void, slot, inQueueCount, currentUses, metadata, isStartingCard)
REFLECTION(WholeCard, void, id, currentUses, metadata, isStartingCard)
REFLECTION(NecronomiconCapturedSoulData, void, ItemID, CapturedLevel, MonsterID, ZoneID, extraHPMultiplier)
REFLECTION(EnemyDropChanceSerializable, void, chance, itemID)
REFLECTION(PendingEnemyDropChanceSerializable, void, enemyID, drops)

REFLECTION(CosmeticsState, void, ShrineCosmeticsByClassTypeMap, ArenaCosmeticsByClassTypeMap)
REFLECTION(SkinState, void, styleIndexUnlocks)
REFLECTION(GiftMessage, void, itemId, rewardType, amount, hasClaimed, gameState, giftID)
REFLECTION(GameState, void, DailyRunState, CustomRunStates, PetsState, CosmeticsState, BestiaryGameState, QuestsState,
           Gold, ArmoryUpgrades, TownHallUpgrades, TutorialsCompleted, totalRuns, totalRunsCompleted, thiefUnlocked,
           sorcererUnlocked, alchemistUnlocked, berserkerUnlocked, bardUnlocked, PaladinUnlocked, NecromancerUnlocked,
           villageStatesUnlocked, zonesCompleted, resources, summonedSlimesByClass, champions, HallOfFameSlimes,
           AllTowerStates, PlayerArenaName, currentDeravState, unlockedSkinIDs, unlockedSkinDictonary, seenStylistIDs,
           lastUpdateDate, totalPlayTime, stateCreationDate, stateVersion, createdFromDeviceUID,
           lastDailyRewardClaimTime, MigratedTowerState, lastDailyChallengeAppearTime, challengeIndex,
           lastChallengeCompleted, dailyRewardIndexToClaim, ChallengesCompleted, currentElo, totalWins, totalLoses,
           arenaState, bestEloReached, currentLeaderboardVersion, hasJoinedToLeague, MigratedArenaState,
           currentArenaWinRateState, bestArenaWinRateState, PendingWinRateStates, pendingElo, arenaRoundEnemies,
           arenaRoundPlayerInventories, LastTowerStateSelectedIndex, ClaimedGiftsIds, TotalAlertedReports,
           currentSummonedPetID)

REFLECTION(DogArmoryUpgrades, void, ExtraHP)
REFLECTION(CatArmoryUpgrades, void, ExtraHP)
REFLECTION(BatArmoryUpgrades, void, ExtraHP)
REFLECTION(PetsArmoryUpgrades, void, DogArmoryUpgrades, CatArmoryUpgrades, BatArmoryUpgrades)
REFLECTION(ArmoryUpgrades, void, BuyedUpgrades, PetsArmoryUpgrades, ExtraSummon, WeaponTierWarriorLevel, WarriorExtraHP,
           WarriorExtraEnergies, WarriorSkillUpgrade, ThiefExtraHP, ThiefExtraEnergies, ThiefSkillUpgrade,
           SorcrerExtraHP, SorcererExtraEnergies, SorcererSkillUpgrade, AlchemistExtraHP, AlchemistExtraEnergies,
           AlchemistSkillUpgrade, BerserkerExtraHP, BerserkerExtraEnergies, BerserkerSkillUpgrade, BardExtraHP,
           BardExtraEnergies, BardSkillUpgrade, WeaponTierThiefLevel, WeaponTierSorcererLevel, WeaponTierAlchemistLevel,
           WeaponTierBerserkerLevel, WeaponTierBardLevel, WeaponTierPaladinLevel, PaladinExtraHP, PaladinExtraEnergies,
           PaladinSkillUpgrade, WeaponTierNecromancerLevel, NecromancerExtraHP, NecromancerExtraEnergies,
           NecromancerSkillUpgrade)
REFLECTION(PetsState, void, AllUnlockedPetsIDs, PetsSeenIDs, SelectedPetID)
REFLECTION(SeenQuestState, void, QuestName, Seen)
REFLECTION(ClaimedQuestState, void, QuestName, Claimed)
REFLECTION(ProgressQuestState, void, QuestName, Progress)
REFLECTION(GameQuestsState, void, SeenQuests, ClaimedQuests, ProgressQuests, Migrated)

REFLECTION(CharacterStats, void, Level, BaseMaxHp, AlliesExtraHealthPercentage, AlliesExtraEnergiesDrawCount,
           AlliesExtraLevel, CurrentHP, CurrentShield, BaseEnergyDraw, BaseAllyCount, SkillLevel,
           TemporalPerksDeckStored, EnergyDeckStored, FuryBar, strongElements, weakElements)

REFLECTION(BestiaryLoreQuestState, void, ClaimedTimeDateJSON, CompletedTimeDateJSON, CurrentProgress, IsCompleted,
           WasClaimed, HasSeenByTheUser)
REFLECTION(BestiaryZoneInfoGameStateData, void, Runs, Wins)
REFLECTION(BestiaryAdventureGameStateData, void, AllBestiaryZoneGameStateDataByZoneMap)
REFLECTION(BestiaryAdventureEnemyGameState, void, LoreQuestStatesByQuestID, FirstAcknowledgedDateTimeJSON, IsKnown,
           HasSeenEnemySheet, KillCount)
REFLECTION(BestiaryAdventureZonesGameState, void, AllBestiaryZoneGameStateDataByZoneGroupNameMap,
           EnemiesDatabaseByEnemyIDMap)
REFLECTION(BestiaryClassState, void, LoreQuestStatesByQuestID, HasSeenClassSheet)
REFLECTION(BestiaryClassesZonesGameState, void, ClassStatesByClassType)
REFLECTION(BestiaryPerkState, void, FirstAcknowledgedDateTimeJSON, IsKnown, HasSeenPerk)
REFLECTION(BestiaryPerksZonesGameState, void, PerksStateByPerkID)
REFLECTION(BestiaryItemState, void, FirstAcknowledgedDateTimeJSON, IsKnown, HasSeenItem)
REFLECTION(BestiaryItemsZonesGameState, void, ItemsStateByItemID)
REFLECTION(BestiaryGameState, void, BestiaryAdventureZonesGameState, BestiaryClassesGameState, BestiaryPerksGameState,
           BestiaryItemsGameState)

REFLECTION(ArenaPlayerStateData, void, id, playerName, hasReRolledPerksOnLevelUp, hasRerolledEnergiesOnLevelUp,
           eloRating, Class, Level, EnergyDeckStored, Inventory, itemPersistantData, ItemPriorityOrder, CurrentPerks,
           playerDeravSkinSelection)
REFLECTION(ArenaRoundMemento, void, mementos)
REFLECTION(ArenaRoundListMemento, void, arenaRoundMementos)
REFLECTION(ArenaRoundResult, void, enemyElo, hasWon)
REFLECTION(ArenaItemData, void, ItemID, PersistantMetadata)
REFLECTION(ArenaWinRateState, void, totalRuns, roundWins, roundLosses)
REFLECTION(ArenaState, void, playerStateData, currentEnemy, savedShopData, frozenItemsData, isRanked, seed, arenaLevel,
           arenaDefeats, arenaHPUpgradeLevel, enemyResults, hasCheated, reRollTimes)

// A record that is absent is written as one of defaults: a hero or a build without a class is none.
template <class T> static void DropEmpty(std::shared_ptr<T>& record) {
    // The pointer is tested first because a record may be null already, as the slots added by a
    // resize are. Only this one pointer is let go; whoever else shares the record keeps it.
    if (record && record->Class.empty()) record = nullptr;
}

void ArenaRoundMemento::AfterRead() {
    // A short list is filled up with null and a long one loses its end. Afterwards each index
    // below slots can be read, but what is found there may be null.
    mementos.resize(slots);
    // Taken by reference, so that the null lands in the list itself. Entries are emptied and not
    // erased, because erasing one would move those behind it into other slots.
    for (auto& memento : mementos) DropEmpty(memento);
}

// Clears the two fighters, then makes up the round results from the counters where there are none.
// With arenaLevel 5 and arenaDefeats 2 the list becomes two lost rounds followed by three won
// ones. The counters tell neither the order of the rounds nor the ratings of the enemies, so the
// losses come first and each enemyElo is 0.
void ArenaState::AfterRead() {
    DropEmpty(playerStateData);
    DropEmpty(currentEnemy);
    // Results that were read stay as they are. A level above 10 gets none made up, and neither
    // does a state with more defeats than levels: with 3 defeats at level 2 the resize below would
    // cut off a loss.
    if (!enemyResults.empty() || arenaLevel > 10 || arenaDefeats > arenaLevel) return;
    // Older versions only counted.
    enemyResults.assign(size_t(std::max(arenaDefeats, 0)), {0, false});
    // Keeps the losses and adds wins until there are arenaLevel results. The max is needed because
    // a negative count would turn into a huge size_t. At level 0 the list stays empty, and the
    // next reading comes to the same result.
    enemyResults.resize(size_t(std::max(arenaLevel, 0)), {0, true});
}

// Gives pointers to the places in the account, not copies of the records, so assigning through one
// replaces the hero that is kept there. They hold only until one of the lists or dictionaries
// behind them changes. A record shared by two places, such as the current run and a tower entry,
// comes up twice; a change that may happen just once per hero has to allow for that.
std::vector<HeroRecord*> GameState::HeroesUnderWay() {
    // The arena gives only the player's own hero; currentEnemy is left out.
    std::vector<HeroRecord*> heroes{&currentDeravState, &arenaState.playerStateData};
    for (auto& tower : AllTowerStates) heroes.push_back(&tower.Champion);
    // The binding has to be a reference: with a copy, the address would be that of a loop variable
    // that is gone after each step.
    for (auto& [seed, run] : DailyRunState.LatestDailyRunStatesBySeed) heroes.push_back(&run.RunData);
    for (auto& [seed, run] : CustomRunStates.CustomRunsStatesBySeed) heroes.push_back(&run.RunData);
    // The first star leads to the place, the second tests the record in it. A null record is
    // nothing unusual, since AfterRead sets currentDeravState to null when its hero has no class.
    std::erase_if(heroes, [](auto* hero) { return !*hero; });
    return heroes;
}

// Puts the heroes under way first and the others behind them. The pointers follow the same rules
// as those of HeroesUnderWay: they lead into the account, end with a change to its lists, and may
// name one record twice.
std::vector<HeroRecord*> GameState::AllHeroes() {
    auto heroes = HeroesUnderWay();
    for (auto& hero : summonedSlimesByClass) heroes.push_back(&hero);
    for (auto& hero : champions) heroes.push_back(&hero);
    for (auto& entry : HallOfFameSlimes) heroes.push_back(&entry.Champion);
    // Looping over addresses keeps the dictionaries from being copied, so that the collected
    // pointers lead into the account itself.
    for (auto* runs : {&DailyRunState.BestTimeWonDailyRunStatesBySeed, &CustomRunStates.CompletedRunsStatesBySeed})
        for (auto& [seed, run] : *runs) heroes.push_back(&run.RunData);
    // HeroesUnderWay has sifted its own part already; this is for the places added since.
    std::erase_if(heroes, [](auto* hero) { return !*hero; });
    return heroes;
}

// Takes out the heroes without a class. currentDeravState is a single field and can only become
// null, but elsewhere the entry goes as a whole: a tower loses its visited nodes and its floor
// along with its champion. The heroes of arenaState aren't touched here, as ArenaState has an
// AfterRead of its own for them.
void GameState::AfterRead() {
    DropEmpty(currentDeravState);
    // Null counts as absent too, and must be tested before the class is read.
    auto without = [](const HeroRecord& hero) { return !hero || hero->Class.empty(); };
    std::erase_if(summonedSlimesByClass, without);
    std::erase_if(champions, without);
    std::erase_if(HallOfFameSlimes, [&](auto& entry) { return without(entry.Champion); });
    std::erase_if(AllTowerStates, [&](auto& entry) { return without(entry.Champion); });
    auto& daily = DailyRunState;
    auto& custom = CustomRunStates;
    // Removing an entry would upset a loop over the dictionary itself, so the inner loop runs over
    // a copy of its entries. The seed given to Remove comes from that copy too and stays valid
    // while the entry goes. If only the second of two runs lacks a class, the first keeps its
    // place and its record.
    for (auto* runs : {&daily.LatestDailyRunStatesBySeed, &daily.BestTimeWonDailyRunStatesBySeed,
                       &custom.CustomRunsStatesBySeed, &custom.CompletedRunsStatesBySeed})
        for (auto& [seed, run] : std::vector(runs->begin(), runs->end()))
            if (without(run.RunData)) runs->Remove(seed);
}
