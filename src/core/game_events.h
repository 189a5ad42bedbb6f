// Everything that travels on the typed event buses. An event lives for one dispatch, so what
// it points at is only lent. The comments name the bus.
#pragma once

#include "core/common_types.h"
#include "core/game_event_system.h"

class ArmoryItemScriptable;
class Character;
class Energy;
class Item;
class ItemScriptable;
class Object;
class PlayerStateData;
class ResourceDefinition;
class TownHallUpgradeScriptable;
class ZoneDefinition;
struct ArenaPlayerStateData;
class DailyChallengeData;
struct TowerState;

// What the player did in a panel of the city, told when it closes.
class ArenaActivityTracker;
class ArmoryActivityTracker;
class BestiaryActivityTracker;
class RefineryActivityTracker;
class ShrineActivityTracker;
class StoreActivityTracker;
class TavernActivityTracker;
class TowerActivityTracker;
class TownHallActivityTracker;
class EndlessTowerUI;
class PetShrineUI;
class ShrineUI;
enum class TutorialType : int;

// ---- Runs and modes: the persistent bus

struct OnRunStartedEvent : GameEvent {
    const ::PlayerStateData* PlayerStateData;
    std::string RunType; // "Run" or "Tower"
    std::string Zone;
    bool IsNewRun;
    int MapLevelIndex;
};
struct OnRunEndedEvent : GameEvent {
    const ::PlayerStateData* PlayerStateData;
    std::string RunType;
    std::string Zone;
    bool HasWon;
    int MapLevelIndex;
    bool ManuallyDeleted;
};
struct OnRunCompleted : GameEvent { // live and persistent
    bool won = false;
};
struct OnRunRestarted : GameEvent {}; // live and persistent
struct OnDailyRunStartedEvent : GameEvent {
    std::string Seed;
};
struct OnDailyRunEndedEvent : GameEvent {
    std::string Seed;
    bool Won;
    std::string Time;
};
struct OnCustomRunStartedEvent : GameEvent {
    std::string Seed;
};
struct OnCustomRunEndedEvent : GameEvent {
    std::string Seed;
    bool Won;
    std::string Time;
};
struct OnColosseumRunStartedEvent : GameEvent {
    const ArenaPlayerStateData* PlayerStateData;
};
struct OnColosseumRunEndedEvent : GameEvent {
    const ArenaPlayerStateData* PlayerStateData;
    int Wins;
    int Loses;
    bool ManuallyDeleted;
};
struct OnDailyChallengeStartedEvent : GameEvent {
    const ::DailyChallengeData* DailyChallengeData;
};
struct OnDailyChallengeCompletedEvent : GameEvent {
    const ::DailyChallengeData* DailyChallengeData;
    bool HasWon;
};
struct OnGameStartClickedEvent : GameEvent { // city
    std::shared_ptr<PlayerStateData> playerStateData;
};
struct OnGameStartedWithPetEvent : GameEvent {
    std::string PetID;
};
struct EnterMapEvent : GameEvent {};  // map
struct OnMapCompleted : GameEvent {}; // map and persistent

// ---- Battle and class skills: the live bus. playerID is the id of the acting combatant's
// state, or the name of its view when it has none.

struct StartBattleEvent : GameEvent {}; // battle and persistent
struct EndBattleEvent : GameEvent {};   // battle and persistent
struct OnPlayerResurrectedEvent : GameEvent {};
struct AddSkillProgressEvent : GameEvent {
    Character* character = nullptr;
    float amount = 0;
    bool reset = false;
    bool exhausted = false;
};
struct OnPlayerUseItemEvent : GameEvent {
    std::string playerID;
    Item* item = nullptr;
    const ItemScriptable* itemInfo = nullptr;
};
struct OnPlayerChargeItem : GameEvent {
    std::string playerID;
    Item* item = nullptr;
    EnergyType usedEnergy = EnergyType::None;
    float efficiency = 0;
};
struct OnPlayerUseEnegyOnAnItem : GameEvent {
    std::string playerID;
    Item* item = nullptr;
    EnergyType usedEnergy = EnergyType::None;
    float efficiency = 0;
};
struct OnPlayerTakesDamage : GameEvent {
    std::string playerID;
    float damageAmount = 0;
};
struct OnShieldTakeDamageEvent : GameEvent {
    std::string playerID;
    float damageAmount = 0;
};
struct OnPlayerEndTurnEvent : GameEvent {
    std::string playerID;
};
struct OnBardEnergyConsumedEvent : GameEvent {
    std::string playerID;
    Energy* ConsumedEnergy;
};
struct OnSorcererEnergyConsumedEvent : GameEvent {
    std::string playerID;
    Energy* ConsumedEnergy;
};
struct OnBardSongPlayEvent : GameEvent {
    std::string playerID;
    bool PlayedSong;
};
struct OnPlayerUsedSkillEvent : GameEvent { // persistent
    std::string SkillName;
    std::string Class;
    std::string AnalyticsData;
};

// ---- Items and the run map: the live bus, or the map's

struct OnItemGrabbedEvent : GameEvent {
    ::Item* Item = nullptr;
};
struct OnItemReleasedEvent : GameEvent {
    ::Item* Item = nullptr;
};
struct OnItemInfoOpenEvent : GameEvent {
    ::Item* Item = nullptr;
};
struct OnModifiersUpdatedEvent : GameEvent {};
struct PlayerReceivedMapEventDamage : GameEvent {
    float damageAmount;
};
struct PlayerReceivedMapEventHealth : GameEvent {
    float HealAmount;
};
struct OnResourcesAddedUIEvent : GameEvent {
    const ResourceDefinition* Resource;
    float From;
    float Count;
    Object* StartPosRT = nullptr; // where the icons start
};

// ---- City: panels tell that they opened on the city's bus and on the persistent one, that
// they closed on the persistent one

struct OnArenaPanelOpenedEvent : GameEvent {};
struct OnArenaPanelClosedEvent : GameEvent {
    const ::ArenaActivityTracker* ArenaActivityTracker;
};
struct OnArmoryPanelOpenedEvent : GameEvent {};
struct OnArmoryPanelClosedEvent : GameEvent {
    const ::ArmoryActivityTracker* ArmoryActivityTracker;
};
struct OnBestiaryPanelOpenedEvent : GameEvent {}; // persistent only
struct OnBestiaryPanelClosedEvent : GameEvent {
    const ::BestiaryActivityTracker* BestiaryActivityTracker;
};
struct OnEndlessTowerPanelOpenedEvent : GameEvent {};
struct OnEndlessTowerPanelClosedEvent : GameEvent {
    const TowerActivityTracker* EndlessTowerActivityTracker;
};
struct OnRefineryPanelOpenedEvent : GameEvent {};
struct OnRefineryPanelClosedEvent : GameEvent {
    const RefineryActivityTracker* RefinerySessionActivityTracker;
};
struct OnShrinePanelOpenedEvent : GameEvent {};
struct OnShrinePanelClosedEvent : GameEvent {
    const ::ShrineActivityTracker* ShrineActivityTracker;
};
struct OnStorePanelOpenedEvent : GameEvent {};
struct OnStorePanelClosedEvent : GameEvent {
    const ::StoreActivityTracker* StoreActivityTracker;
};
struct OnTavernPanelOpenedEvent : GameEvent {};
struct OnTavernPanelClosedEvent : GameEvent {
    const ::TavernActivityTracker* TavernActivityTracker;
};
struct OnTownHallPanelOpenedEvent : GameEvent {};
struct OnTownHallPanelClosedEvent : GameEvent {
    const ::TownHallActivityTracker* TownHallActivityTracker;
};
struct OnTownHallUpgradedFeature : GameEvent { // city and persistent
    const TownHallUpgradeScriptable* upgrade = nullptr;
};
struct OnArmoryUpgradePurchaseEvent : GameEvent { // city and persistent
    const ::ArmoryItemScriptable* armoryItemScriptable = nullptr;
};
struct OnClassUnlockedEvent : GameEvent {};
struct OnShrineFeatureInitializedEvent : GameEvent {
    ShrineUI* shrineUI;
    PetShrineUI* petShrineUI;
};
struct OnEndlessTowerInitializedEvent : GameEvent {
    ::EndlessTowerUI* EndlessTowerUI;
};
struct OnSelectedTowerStateChangedEvent : GameEvent {
    ::TowerState* TowerState;
};
struct OnAnyNotSeenStylistItemClickedEvent : GameEvent {};
struct OnArenaEloReset : GameEvent {}; // live

// ---- State, rewards, quests, tutorials and pets

// Saved state changed: whatever shows it refreshes itself. On the bus of the scene at hand.
struct OnStateModificatedEvent : GameEvent {};
struct OnPlayerReRolledEvent : GameEvent { // persistent, as all below
    std::string Context;
};
struct OnRewardedAdImpressedEvent : GameEvent {
    std::string Context;
};
struct OnRewardedAdWatchedEvent : GameEvent {
    std::string Context;
    bool Result;
};
struct OnDailyRewardClaimedEvent : GameEvent {
    int ClaimedDay;
};
struct OnQuestCompletedEvent : GameEvent {
    std::string QuestName;
};
struct OnQuestClaimedEvent : GameEvent {
    std::string QuestName;
};
struct OnTutorialStarted : GameEvent {
    ::TutorialType TutorialType;
};
struct OnTutorialCompleted : GameEvent {
    ::TutorialType TutorialType;
};
struct OnPlayerRolledGachaEvent : GameEvent {
    std::string RolledItem;
};
struct OnPetUnlockedTrackEvent : GameEvent {
    std::string PetID;
};
struct OnPetDiedEvent : GameEvent {
    std::string PetID;
};
struct OnPetFinishedHealingEvent : GameEvent {
    std::string PetID;
};

// ---- Nobody listens to these yet

struct OnMapTapNodeEvent : GameEvent {};
struct OnItemPurchasedFromShop : GameEvent {};
struct OnPlayerTryPurchaseItemFromShopEvent : GameEvent {};
struct OpenInventoryEvent : GameEvent {};
struct OnArenaStateSetup : GameEvent {};                // arena
struct OnArenaLeaderboardSetup : GameEvent {};          // live
struct OnPlayerLevelUp : GameEvent {};                  // live
struct OnPlayerChooseEnergyLevelUpEvent : GameEvent {}; // live
struct OnPlayerChoosePerkLevelUpEvent : GameEvent {};   // live
struct OnZoneSelectedEvent : GameEvent {                // city
    const ZoneDefinition* SelectedZone;
};
