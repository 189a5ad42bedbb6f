/*
 * Turns what happens in the game into named analytics events with a JSON object of properties.
 * Awake subscribes to the game's signals and to a list of event types on the persistent bus; from
 * there Track picks the Describe overload for the type, and Send passes the result to the
 * platform's analytics. Describe reads the event and, where needed, the account and a few managers
 * at that very moment, so the values are those at the time of the event. The player's ID and play
 * time are kept on the analytics object itself and renewed by UpdateEnvironmentVariables.
 */
#include "reports/analytics_events_tracking_manager.h"

#include "bestiary/bestiary_events.h"
#include "city/activity_trackers.h"
#include "city/armory_item_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/resources_manager.h"
#include "core/tutorial_type.h"
#include "engine/json.h"
#include "engine/numbers.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "modes/daily_challenge_data.h"
#include "perks/powerups/perk.h"
#include "platform/platform.h"
#include "quests/quest_manager.h"
#include "services/online_services_manager.h"
#include "services/remote_config_manager.h"
#include "zones/zone_manager.h"

// Apart from RefineryTradeActivityTracker, each tracker registered below names the one field whose
// emptiness Visit checks when a panel closes. Renaming such a field means changing it in both
// places.
REFLECTION_TYPE(AnalyticsEventsTrackingManager, Component)
REFLECTION(ShrineActivityTracker, void, ActivityLogTracker)
REFLECTION(TownHallActivityTracker, void, UpgradesMade)
REFLECTION(ArmoryActivityTracker, void, AllUpgradesMade)
REFLECTION(RefineryTradeActivityTracker, void, ResourcesMap, GoldMovement)
REFLECTION(RefineryActivityTracker, void, TradeActivities)
REFLECTION(TavernActivityTracker, void, ClaimedQuests)
REFLECTION(StoreActivityTracker, void, ActivityLog)
REFLECTION(TowerActivityTracker, void, ActivityLog)
REFLECTION(ArenaActivityTracker, void, ActivityLog)
REFLECTION(BestiaryActivityTracker, void, ActivityLog)

namespace {

// The name is only a view and owns no text. Each Describe gives it a string literal, which lives
// as long as the program; a name put together at run time would be gone before Send reads it. The
// properties start as an empty object, so an event that has none still sends an object and not
// null.
struct AnalyticsEvent {
    std::string_view name;
    Json properties = Json::object();
};

// The first stands in for a count that CurrentTries can't find, the second for the player's ID
// until the online services are initialized.
const std::string notTracked = "Not Tracked", unknownPlayer = "Auth not initialized yet";

// Flags that pass through here reach the analytics as text. The ones for champions, slimes and
// unlockable upgrades are sent as JSON booleans instead, so adding or removing this call changes
// the type of a property.
std::string YesNo(bool value) { return value ? "True" : "False"; }

std::string ResourcesOf(const ResourcesData& resources) { return ToSaveText(resources.ResourcesMap()); }

// How often the zone was tried, as the bestiary counts it.
std::string CurrentTries(const std::string& zoneName) {
    // The counts are nested, first by the name of the zone group and then by the name of the zone,
    // so the group has to be found before the count can be read.
    auto* zones = ZoneManager::Instance();
    auto zone = zones ? zones->GetZoneByName(zoneName) : nullptr;
    if (!zone) return notTracked;
    for (auto& group : zones->allZones) {
        // The first group that contains the zone decides. If the zone stood in a second group as
        // well, that one would not be looked at.
        if (std::find(group->zones.begin(), group->zones.end(), zone) == group->zones.end()) continue;
        auto& known = Account().BestiaryGameState.BestiaryAdventureZonesGameState;
        auto& groups = known.AllBestiaryZoneGameStateDataByZoneGroupNameMap;
        auto* found = groups.Find(group->zoneGroupName);
        auto* entry = found ? found->AllBestiaryZoneGameStateDataByZoneMap.Find(zone->zoneName) : nullptr;
        // A zone without an entry is reported as not tracked rather than as 0, which keeps it
        // apart from an entry whose count is zero. An entry with 3 runs gives "3".
        return entry ? std::to_string(entry->Runs) : notTracked;
    }
    // Reached when the zone exists but belongs to no group.
    return notTracked;
}

// Goes through the inventory in order and looks up each ID. Unknown IDs are left out and repeated
// ones stay: for the IDs 4, 4 and 9, where 9 is unknown, the name of 4 is listed twice. The list
// can therefore be shorter than the inventory.
template <class Hero> std::string ItemNames(const Hero& hero) {
    std::vector<std::string> names;
    auto& known = ItemManager::AllItemsByID();
    for (auto& item : hero.Inventory)
        if (auto found = known.find(item.id); found != known.end()) names.push_back(found->second->Name);
    return ToSaveText(names);
}

// Works like ItemNames, except that the hero holds the perk IDs directly. A perk owned twice is
// listed twice, and an unknown ID is dropped without a trace in the report.
template <class Hero> std::string PerkNames(const Hero& hero) {
    std::vector<std::string> names;
    auto& known = AssetDataManager::Instance()->AllPerksByID();
    for (int id : hero.CurrentPerks)
        if (auto found = known.find(id); found != known.end()) names.push_back(found->second->PerkName);
    return ToSaveText(names);
}

// Adds to the object it is given. Normal and arena runs both use it at their start, so the four
// keys are spelled alike in the two events.
void AddLook(Json& properties, const PlayerDeravSkinSelection& look) {
    properties["Body Skin ID"] = look.bodyID;
    properties["Body Color Skin ID"] = look.bodyColorID;
    properties["Face Accessory Skin ID"] = look.faceAccessoryID;
    properties["Headgear Skin ID"] = look.headgearID;
}

// ---- Runs and modes

AnalyticsEvent Describe(const OnRunStartedEvent& event) {
    // The event must carry a player state, as it is used without a check. The same holds for the
    // other run events that describe a hero.
    auto& hero = *event.PlayerStateData;
    Json properties{{"Class", hero.Class},
                    {"Run Type", event.RunType},
                    {"Zone", event.Zone},
                    {"Run Level 0 Based Index", event.MapLevelIndex},
                    {"Is New Run", YesNo(event.IsNewRun)},
                    {"Current Tries", CurrentTries(event.Zone)},
                    {"Starting Inventory", ItemNames(hero)}};
    // Added after the rest because the object above is built in one go from a fixed list of pairs.
    AddLook(properties, hero.playerDeravSkinSelection);
    return {"Run Initialized", properties};
}

// The hero is read as the run left it, so perks, items, resources and gold are the final ones. On
// a win the cause of defeat is replaced by a fixed text, whatever DefeatedReason still holds; a
// run deleted by hand is told apart by its own flag.
AnalyticsEvent Describe(const OnRunEndedEvent& event) {
    auto& hero = *event.PlayerStateData;
    return {"Run Ended",
            {{"Class", hero.Class},
             {"Run Type", event.RunType},
             {"Zone", event.Zone},
             {"Run Level 0 Based Index", std::to_string(event.MapLevelIndex)},
             {"Has Won", YesNo(event.HasWon)},
             {"Current Tries", CurrentTries(event.Zone)},
             {"Manually Deleted", YesNo(event.ManuallyDeleted)},
             {"Defeated By", event.HasWon ? "Was not defeated" : hero.DefeatedReason},
             {"Has Resurrected", YesNo(hero.hasResurrected)},
             {"Perks", PerkNames(hero)},
             {"Inventory", ItemNames(hero)},
             {"Resources Obtained In Run", ResourcesOf(hero.resources)},
             {"Gold Obtained In Run", NumberText(hero.Gold)}}};
}

// The rating comes from the hero of the run here and when the run ends, whereas the events of the
// arena panel read it from the account.
AnalyticsEvent Describe(const OnColosseumRunStartedEvent& event) {
    auto& hero = *event.PlayerStateData;
    Json properties{{"Class", hero.Class}, {"Current Elo", NumberText(hero.eloRating)}};
    AddLook(properties, hero.playerDeravSkinSelection);
    return {"Arena Run Started", properties};
}

// An arena run has no single won or lost result in its report; it sends the numbers of both
// instead, for example "7" wins and "3" losses, as text.
AnalyticsEvent Describe(const OnColosseumRunEndedEvent& event) {
    auto& hero = *event.PlayerStateData;
    return {"Arena Run Ended",
            {{"Class", hero.Class},
             {"Wins", std::to_string(event.Wins)},
             {"Loses", std::to_string(event.Loses)},
             {"Manually Deleted", YesNo(event.ManuallyDeleted)},
             {"Perks", PerkNames(hero)},
             {"Inventory", ItemNames(hero)},
             {"Current Elo", NumberText(hero.eloRating)}}};
}

// The seed goes along with both the start and the end of a run, so the two reports can be matched.
// Custom runs below follow the same pattern under their own event names.
AnalyticsEvent Describe(const OnDailyRunStartedEvent& event) { return {"Daily Run Started", {{"Seed", event.Seed}}}; }
AnalyticsEvent Describe(const OnDailyRunEndedEvent& event) {
    return {"Daily Run Ended", {{"Seed", event.Seed}, {"Has Won", YesNo(event.Won)}, {"Time", event.Time}}};
}
AnalyticsEvent Describe(const OnCustomRunStartedEvent& event) { return {"Custom Run Started", {{"Seed", event.Seed}}}; }
AnalyticsEvent Describe(const OnCustomRunEndedEvent& event) {
    return {"Custom Run Ended", {{"Seed", event.Seed}, {"Has Won", YesNo(event.Won)}, {"Time", event.Time}}};
}
// Builds what the start and the end of a challenge have in common, so that both reports carry the
// same keys. The challenge must have its class set, since that is followed without a check.
Json PropertiesOf(const DailyChallengeData& challenge) {
    return {{"Class", NameOf(challenge.PlayerClass->Class)}, {"Challenge ID", challenge.challengeID}};
}
AnalyticsEvent Describe(const OnDailyChallengeStartedEvent& event) {
    return {"Daily Challenge Initialized", PropertiesOf(*event.DailyChallengeData)};
}
AnalyticsEvent Describe(const OnDailyChallengeCompletedEvent& event) {
    // This is a copy of its own, so the result can be added without touching the challenge data.
    auto properties = PropertiesOf(*event.DailyChallengeData);
    properties["Has Won"] = YesNo(event.HasWon);
    return {"Daily Challenge Completed", properties};
}
AnalyticsEvent Describe(const OnPlayerUsedSkillEvent& event) {
    return {"Player Used Skill",
            {{"Skill Name", event.SkillName}, {"Class", event.Class}, {"MetaData", event.AnalyticsData}}};
}

// ---- Progress, rewards and pets

AnalyticsEvent Describe(const OnTutorialStarted& event) {
    // The type is sent by name and not as a number, which keeps the reports readable and
    // independent of the order of the enum.
    return {"Tutorial Started", {{"Tutorial Type", NameOf(event.TutorialType)}}};
}
AnalyticsEvent Describe(const OnTutorialCompleted& event) {
    return {"Tutorial Completed", {{"Tutorial Type", NameOf(event.TutorialType)}}};
}

AnalyticsEvent Describe(const OnQuestCompletedEvent& event) {
    return {"Quest Completed", {{"Quest Name", event.QuestName}}};
}
AnalyticsEvent Describe(const OnQuestClaimedEvent& event) {
    return {"Quest Claimed", {{"Quest Name", event.QuestName}}};
}
// The coins are read when this listener runs. Whether the price of the roll is already taken off
// depends on when the event is raised, so moving that point changes the meaning of the number.
AnalyticsEvent Describe(const OnPlayerRolledGachaEvent& event) {
    return {"Player Rolled Gacha",
            {{"Rolled Item ID", event.RolledItem},
             {"Current Gacha Coins", ResourcesManager::Instance()->gachaCoinDefinition->GameStateAmount()}}};
}
AnalyticsEvent Describe(const OnDailyRewardClaimedEvent& event) {
    return {"Daily Reward Claimed", {{"Claimed Day Index 0 Based", event.ClaimedDay}}};
}
AnalyticsEvent Describe(const OnRewardedAdWatchedEvent& event) {
    return {"Rewarded Ad Watched", {{"Context", event.Context}, {"Result", event.Result}}};
}
AnalyticsEvent Describe(const OnRewardedAdImpressedEvent& event) {
    return {"Rewarded Ad Impressed", {{"Context", event.Context}}};
}
AnalyticsEvent Describe(const OnPlayerReRolledEvent& event) {
    return {"Player Re-Rolled", {{"Context", event.Context}}};
}
AnalyticsEvent Describe(const OnPetFinishedHealingEvent& event) {
    return {"Pet Finished Healing", {{"Pet ID", event.PetID}}};
}
AnalyticsEvent Describe(const OnPetDiedEvent& event) { return {"Pet Died", {{"Pet ID", event.PetID}}}; }
AnalyticsEvent Describe(const OnPetUnlockedTrackEvent& event) { return {"Pet Unlocked", {{"Pet ID", event.PetID}}}; }
AnalyticsEvent Describe(const OnGameStartedWithPetEvent& event) {
    return {"Game Started With Pet", {{"Pet ID", event.PetID}}};
}

// Gold and resources come from the account and not from the event, so they show what the player
// holds at the moment the event arrives.
AnalyticsEvent Describe(const OnTownHallUpgradedFeature& event) {
    return {"Feature Upgraded",
            {{"Feature Name", event.upgrade->name},
             {"Current Gold", Account().Gold},
             {"Current Resources", ResourcesOf(Account().resources)}}};
}

// The class in this report is the one the upgrade belongs to, taken from the armory item, and not
// that of a hero being played.
AnalyticsEvent Describe(const OnArmoryUpgradePurchaseEvent& event) {
    return {"Armory Upgrade Purchased",
            {{"Upgrade Name", event.armoryItemScriptable->name},
             {"Class", NameOf(event.armoryItemScriptable->armoryUpgradeType)},
             {"Current Gold", Account().Gold}}};
}

// ---- Panels of the city

AnalyticsEvent Describe(const OnRefineryPanelOpenedEvent&) {
    return {"Refinery Panel Opened",
            {{"Current Gold", Account().Gold}, {"Current Resources", ResourcesOf(Account().resources)}}};
}
AnalyticsEvent Describe(const OnShrinePanelOpenedEvent&) { return {"Shrine Panel Opened"}; }
AnalyticsEvent Describe(const OnArmoryPanelOpenedEvent&) {
    return {"Armory Panel Opened", {{"Current Gold", Account().Gold}}};
}
AnalyticsEvent Describe(const OnEndlessTowerPanelOpenedEvent&) {
    return {"Endless Tower Panel Opened",
            {{"Has Champions", !Account().AllTowerStates.empty()},
             {"Has Slimes in Hall of Fame", !Account().HallOfFameSlimes.empty()}}};
}
// Gold passes through NumberText here and when the store closes, while the refinery and armory
// panels hand over the plain value under the same key.
AnalyticsEvent Describe(const OnStorePanelOpenedEvent&) {
    return {"Store Panel Opened", {{"Current Gold", NumberText(Account().Gold)}}};
}
AnalyticsEvent Describe(const OnArenaPanelOpenedEvent&) {
    return {"Arena Panel Opened",
            {{"Current Elo", NumberText(Account().currentElo)},
             {"Ranked Enabled", YesNo(RemoteConfigManager::PvpEnabled())}}};
}
AnalyticsEvent Describe(const OnBestiaryPanelOpenedEvent&) { return {"Bestiary Panel Opened"}; }

AnalyticsEvent Describe(const OnTownHallPanelOpenedEvent&) {
    // An upgrade counts when it is still locked but may already be shown. One such upgrade is
    // enough, and an empty list gives false.
    auto& upgrades = AssetDataManager::Instance()->townhallUpgradeScriptables;
    bool any = std::any_of(upgrades.begin(), upgrades.end(),
                           [](auto& upgrade) { return !upgrade->IsUnlocked() && upgrade->CanBeShown(); });
    return {"Town Hall Panel Opened", {{"Has Unlockable Upgrades", any}}};
}

// Asked both when the tavern opens and when it closes. "True" at first and "False" later means
// that nothing completed was left unclaimed by the end of the visit.
std::string HasQuestToClaim() {
    return YesNo(std::ranges::any_of(QuestManager::Instance()->activeQuests,
                                     [](auto& quest) { return quest->IsCompleted() && !quest->WasClaimed(); }));
}
AnalyticsEvent Describe(const OnTavernPanelOpenedEvent&) {
    return {"Tavern Hall Panel Opened", {{"Has Quest To Claim", HasQuestToClaim()}}};
}

// What was done during the visit.
std::string Visit(const auto* tracker, auto activities) {
    return (tracker->*activities).empty() ? "No Activity" : ToSaveText(*tracker);
}

AnalyticsEvent Describe(const OnTavernPanelClosedEvent& event) {
    return {"Tavern Hall Panel Closed",
            {{"Has Quest To Claim", HasQuestToClaim()},
             {"Activity Tracking", Visit(event.TavernActivityTracker, &TavernActivityTracker::ClaimedQuests)}}};
}
AnalyticsEvent Describe(const OnRefineryPanelClosedEvent& event) {
    return {"Refinery Panel Closed",
            {{"Activity Tracking",
              Visit(event.RefinerySessionActivityTracker, &RefineryActivityTracker::TradeActivities)}}};
}
AnalyticsEvent Describe(const OnTownHallPanelClosedEvent& event) {
    return {"Town Hall Panel Closed",
            {{"Activity Tracking", Visit(event.TownHallActivityTracker, &TownHallActivityTracker::UpgradesMade)}}};
}
AnalyticsEvent Describe(const OnShrinePanelClosedEvent& event) {
    return {"Shrine Panel Closed",
            {{"Activity Tracking", Visit(event.ShrineActivityTracker, &ShrineActivityTracker::ActivityLogTracker)}}};
}
// Gold is sent on opening and on closing, so the difference shows what the visit changed: 1200 and
// then 900 means 300 less.
AnalyticsEvent Describe(const OnStorePanelClosedEvent& event) {
    return {"Store Panel Closed",
            {{"Current Gold", NumberText(Account().Gold)},
             {"Activity Tracking", Visit(event.StoreActivityTracker, &StoreActivityTracker::ActivityLog)}}};
}
AnalyticsEvent Describe(const OnArmoryPanelClosedEvent& event) {
    return {"Armory Panel Closed",
            {{"Activity Tracking", Visit(event.ArmoryActivityTracker, &ArmoryActivityTracker::AllUpgradesMade)}}};
}
AnalyticsEvent Describe(const OnEndlessTowerPanelClosedEvent& event) {
    return {"Endless Tower Panel Closed",
            {{"Activity Tracking", Visit(event.EndlessTowerActivityTracker, &TowerActivityTracker::ActivityLog)}}};
}
// Repeats the rating and the ranked switch from the opening, both read anew, so a change in
// between shows up when the two reports are compared.
AnalyticsEvent Describe(const OnArenaPanelClosedEvent& event) {
    return {"Arena Panel Closed",
            {{"Current Elo", NumberText(Account().currentElo)},
             {"Ranked Enabled", YesNo(RemoteConfigManager::PvpEnabled())},
             {"Activity Tracking", Visit(event.ArenaActivityTracker, &ArenaActivityTracker::ActivityLog)}}};
}
AnalyticsEvent Describe(const OnBestiaryPanelClosedEvent& event) {
    return {"Bestiary Panel Closed",
            {{"Activity Tracking", Visit(event.BestiaryActivityTracker, &BestiaryActivityTracker::ActivityLog)}}};
}

// Both paths end here, the described events and the two plain signals of the game's start. The
// latter give no properties and so send an empty object.
void Send(std::string_view name, const Json& properties = Json::object()) {
    Platform::Get().analytics->Track(name, properties);
}

} // namespace

// The overload is chosen at compile time, so an event type that no Describe accepts does not
// compile. The overloads have to stand above this template to be found by it.
template <class T> void AnalyticsEventsTrackingManager::Track(const T& event) {
    auto described = Describe(event);
    Send(described.name, described.properties);
}

// Expands to one subscription for each type in the list, from left to right, each with its own
// instance of Track and with this component as the listener.
template <class... Events> void AnalyticsEventsTrackingManager::ListenTo(GameEventSystem& bus) {
    (bus.AddEventListener(this, &AnalyticsEventsTrackingManager::Track<Events>), ...);
}

void AnalyticsEventsTrackingManager::Awake() {
    ClaimInstance(this);
    auto& game = Game();
    // This signal needs no state of the component, so the handler captures nothing, though it is
    // still registered under this component.
    game.OnGameInitializationBegun.Add(this, [] { Send("Game Initialization Begun"); });
    // The player's data is renewed before the event is sent. The other way round, the event would
    // go out with the ID and play time from before the initialization.
    game.OnGameInitializationCompleted.Add(this, [this] {
        UpdateEnvironmentVariables();
        Send("Game Initialization Completed");
    });
    // Writing a Describe is not enough: only types listed here are subscribed, and one that is
    // left out is silently never reported. The order within the list doesn't affect what is sent.
    ListenTo<OnRunStartedEvent, OnRunEndedEvent, OnColosseumRunStartedEvent, OnColosseumRunEndedEvent,
             OnDailyRunStartedEvent, OnDailyRunEndedEvent, OnCustomRunStartedEvent, OnCustomRunEndedEvent,
             OnDailyChallengeStartedEvent, OnDailyChallengeCompletedEvent, OnPlayerUsedSkillEvent, OnTutorialStarted,
             OnTutorialCompleted, OnPlayerRolledGachaEvent, OnQuestCompletedEvent, OnQuestClaimedEvent,
             OnDailyRewardClaimedEvent, OnRewardedAdWatchedEvent, OnRewardedAdImpressedEvent, OnPlayerReRolledEvent,
             OnPetFinishedHealingEvent, OnPetDiedEvent, OnPetUnlockedTrackEvent, OnGameStartedWithPetEvent,
             OnTownHallUpgradedFeature, OnRefineryPanelOpenedEvent, OnShrinePanelOpenedEvent, OnArmoryPanelOpenedEvent,
             OnEndlessTowerPanelOpenedEvent, OnStorePanelOpenedEvent, OnArenaPanelOpenedEvent,
             OnBestiaryPanelOpenedEvent, OnTownHallPanelOpenedEvent, OnTavernPanelOpenedEvent,
             OnArmoryUpgradePurchaseEvent, OnTavernPanelClosedEvent, OnRefineryPanelClosedEvent,
             OnTownHallPanelClosedEvent, OnShrinePanelClosedEvent, OnArmoryPanelClosedEvent, OnBestiaryPanelClosedEvent,
             OnStorePanelClosedEvent, OnEndlessTowerPanelClosedEvent, OnArenaPanelClosedEvent>(
        game.persistentEventSystem);

    // Signing in asks for the ID again, while signing out sets a fixed text in its place. The play
    // time is not touched on signing out and keeps its last value.
    auto& accounts = *Platform::Get().accounts;
    accounts.OnSignedIn.Add(this, &AnalyticsEventsTrackingManager::UpdateEnvironmentVariables);
    accounts.OnSignedOut.Add(this, [] { Platform::Get().analytics->playerId = "Signed Out"; });
    // Sets the values at once instead of waiting for a signal. If the online services aren't ready
    // yet, the placeholder for the player stands until one of the later calls replaces it.
    UpdateEnvironmentVariables();
}

void AnalyticsEventsTrackingManager::UpdateEnvironmentVariables() {
    auto& analytics = *Platform::Get().analytics;
    // The accounts are only asked for an ID once the online services are initialized.
    analytics.playerId = OnlineServicesManager::IsInitialized() ? Platform::Get().accounts->PlayerId() : unknownPlayer;
    // Without a current game state the earlier play time stays as it was. The value is a snapshot
    // that doesn't grow between calls, and it is parsed and written again so that it has the
    // format of TimeSpanText.
    if (auto* account = Game().CurrentGameState())
        analytics.playerPlayTime = TimeSpanText(ParseTimeSpan(account->totalPlayTime));
}
