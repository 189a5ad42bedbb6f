/*
 * Feeds the platform's crash reporter in two ways. Facts go out as keys through UpdateKeyMetadata,
 * which drops them unless an instance exists and Setup has marked the reporter as ready. The
 * player's actions are turned into JSON text and queued on the instance, and leave it only when
 * UpdatePlayerStateKeyMetadata runs, together with the cached enemies and used items. An action
 * tracked after the last such call is therefore missing from the keys. Setup also starts a task
 * that pairs the reports with the player's id.
 */
#include "services/crash_report_context.h"

#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "engine/json.h"
#include "engine/log.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/network_manager.h"
#include "services/online_services_manager.h"

REFLECTION(CrashReportCharacterUsedItemRecord, void, UsedItemNames, CharacterName)
REFLECTION_TYPE(CrashReportContext, Component, debugActionsRecord)

namespace {

std::string YesNo(bool value) { return value ? "True" : "False"; }

// An indent of -1 gives one compact line. Bytes that aren't valid UTF-8 are replaced, since dump
// would otherwise throw on them, and a badly encoded name must not break the reporting.
std::string TextOf(const Json& json, int indent = -1) {
    return json.dump(indent, ' ', false, Json::error_handler_t::replace);
}

template <class T> void SetKey(std::string_view key, const T& value) {
    CrashReportContext::UpdateKeyMetadata(key, ToSaveText(value));
}

// A null perk gets a name of its own instead of being skipped, so a list of options keeps its
// length and order.
std::string NameOfPerk(const Perk* perk) { return perk ? perk->PerkName : "Null Perk"; }
std::vector<std::string> NamesOf(const CrashReportContext::Perks& perks) {
    std::vector<std::string> names;
    for (auto& perk : perks) names.push_back(NameOfPerk(perk.get()));
    return names;
}

// Unlike the perks, items without info or with an empty name are left out, so the list can be
// shorter than the inventory: three entries, one of them without info, give two names.
std::vector<std::string> NamesOf(const std::vector<ItemSerializableData>& items) {
    std::vector<std::string> names;
    for (auto& item : items)
        if (item.itemInfo && !item.itemInfo->Name.empty()) names.push_back(item.itemInfo->Name);
    return names;
}

// What the hero holds, apart from what this version of the game doesn't know.
template <class Known> std::string HeldIds(const std::vector<int>& ids, const Known& known, std::string_view kind) {
    // Order and duplicates are kept. With kind "Perk" and ids 3, 8, 3, of which 8 is unknown,
    // PerkIDs becomes [3, 3] and MissingPerkIDs becomes [8].
    std::vector<int> found, missing;
    for (int id : ids) (known.contains(id) ? found : missing).push_back(id);
    return TextOf({{std::string(kind) + "IDs", found}, {"Missing" + std::string(kind) + "IDs", missing}});
}

} // namespace

void CrashReportContext::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

// A ServiceError ends here as a warning, so whoever awaits this carries on without crash reports.
// The flag is set only after Initialize has returned, and stays false when it throws. The pairing
// with the player's id is started in both cases but not awaited, so its time limit doesn't hold up
// the caller.
Task<> CrashReportContext::Setup() {
    try {
        co_await Platform::Get().crashReports->Initialize();
        crashReportInitialized = true;
    } catch (const ServiceError& error) {
        ::Log::Warning(std::string("Crash reports are not available: ") + error.what());
    }
    StartTask(WaitForAuthorizationManager());
}

Task<> CrashReportContext::WaitForAuthorizationManager() {
    auto ready = [] { return OnlineServicesManager::IsInitialized() && AuthorizationManager::IsInitialized(); };
    // The end is worked out once, when the lambda is made: started at 12, the wait gives up at 17
    // even if the services never get ready.
    co_await Until([ready, end = Clock::time + 5] { return ready() || Clock::time >= end; });
    // Read after a timeout too, so an id that is there is used whatever the wait came to.
    auto playerId = AuthorizationManager::PlayerId();
    if (!playerId.empty()) {
        Platform::Get().crashReports->SetUserId(playerId);
        co_return;
    }
    // An empty id has two possible causes: the wait ran out, or everything is initialized and
    // there is still no id. ready() is asked again here, so "Timed out" describes this moment, and
    // the other values show which part was lacking.
    LogException("Crash reports are not paired with a user id. Timed out: " + YesNo(!ready()) +
                 ", online services initialized: " + YesNo(OnlineServicesManager::IsInitialized()) +
                 ", sign-in initialized: " + YesNo(AuthorizationManager::IsInitialized()) +
                 ", authorized: " + YesNo(AuthorizationManager::IsAuthorized()));
}

// Neither this nor LogException looks at the instance or the ready flag; both hand their text
// directly to the platform.
void CrashReportContext::Log(std::string_view line) { Platform::Get().crashReports->Log(line); }
void CrashReportContext::LogException(std::string_view what) { Platform::Get().crashReports->ReportException(what); }

// The one gate for keys: every key in this file passes through here. What comes too early is
// dropped, not queued, so a fact needed later has to be sent again after Setup.
void CrashReportContext::UpdateKeyMetadata(std::string_view key, std::string_view data) {
    if (Instance() && Instance()->crashReportInitialized) Platform::Get().crashReports->SetKey(key, data);
}

void CrashReportContext::UpdateInternetConnectionKeyMetadata() {
    UpdateKeyMetadata("Has Internet Connection", YesNo(NetworkManager::HasInternetConnection()));
}

void CrashReportContext::UpdateServicesInitializationStateKeyMetadata() {
    UpdateKeyMetadata("Is Online Services Initialized", YesNo(OnlineServicesManager::IsInitialized()));
    UpdateKeyMetadata("Online Services Current State", NameOf(Platform::Get().onlineServices->State()));
}

void CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata() {
    UpdateKeyMetadata("Is Authorization Manager Initialized", YesNo(AuthorizationManager::IsInitialized()));
    UpdateKeyMetadata("Is User Authorized", YesNo(AuthorizationManager::IsAuthorized()));
}

void CrashReportContext::UpdateAverageFPSsMetadata(std::string_view averageFPS) {
    UpdateKeyMetadata("Average FPS: ", averageFPS);
}

// The instance is checked here because the last opened tab is read from it; the ready flag is left
// to UpdateKeyMetadata. The rating loses any fraction: 1512.7 is reported as 1512.
void CrashReportContext::UpdatePlayerGameStateKeyMetadata(const GameState* gameState) {
    if (!gameState || !Instance()) return;
    UpdateKeyMetadata("Game State Context", TextOf({{"LastMainMenuTab", Instance()->CachedLastCityFeatureOpened},
                                                    {"CurrentElo", int(gameState->currentElo)},
                                                    {"CompletedTutorials", gameState->TutorialsCompleted}}));
}

void CrashReportContext::UpdatePlayerStateKeyMetadata(const PlayerStateData* playerStateData) {
    auto* context = Instance();
    // The ready flag is tested up front, although UpdateKeyMetadata tests it too, because all the
    // texts below would otherwise be built only to be dropped.
    if (!playerStateData || !context || !context->crashReportInitialized) return;
    auto& hero = *playerStateData;
    auto& enemies = context->CachedLastPlayerEnemyNames;
    SetKey("Player State Context: Class", hero.Class);
    SetKey("Player State Context: Zone", hero.zoneLevel);
    // Without enemies the key is still written, as the word null, so it doesn't go on naming those
    // of an earlier battle.
    UpdateKeyMetadata("Player State Context: Enemies", enemies.empty() ? "null" : ToSaveText(enemies));
    SetKey("Player State Context: Inventory", NamesOf(hero.Inventory));
    SetKey("Player State Context: Backpack", NamesOf(hero.backPack));
    // The ids can only be sorted into known and missing with the asset tables at hand. Without
    // them these two keys are not written, and the rest still are.
    if (auto* assets = AssetDataManager::Instance()) {
        UpdateKeyMetadata("Player State Context: Perks", HeldIds(hero.CurrentPerks, assets->AllPerksByID(), "Perk"));
        UpdateKeyMetadata("Player State Context: Modifiers",
                          HeldIds(hero.CurrentModifiers, assets->AllModifiersByID(), "Modifier"));
    }
    SetKey("Characters Record: Last Used Items", context->CharacterUsedItemRecords);
    UpdateKeyMetadata("Player State Context: Seed", hero.GameSeed.empty() ? "No seed" : hero.GameSeed);
    // Each action gets a key of its own, index 0 being the oldest. Once the record is full, a new
    // action moves the others down by one. The record never shrinks, so a later call overwrites
    // all the indices written by an earlier one.
    int index = 0;
    for (auto& action : context->CachedLastPlayerActionsRecord)
        UpdateKeyMetadata("Player State Context: Last Action Index: " + std::to_string(index++), action);
}

// Needs the instance but not the ready flag, so actions from before the reporter is ready are kept
// and go out with the first player state sent after it.
void CrashReportContext::AddActionToRecord(std::string_view actionName, Details details) {
    auto* context = Instance();
    if (!context) return;
    // Action starts as an empty object, so an entry without details holds {} and not null.
    Json action{{"ActionName", actionName}, {"Action", Json::object()}};
    // The details live only as long as the call, so their values are copied into the JSON here.
    for (auto& [name, value] : details) action["Action"][std::string(name)] = value;
    auto& record = context->CachedLastPlayerActionsRecord;
    // Room is made before the new entry goes in, which keeps the size at 40 at most: the 41st
    // action pushes out the first.
    if (record.size() >= MAX_ACTION_RECORDS) record.pop_front();
    record.push_back(TextOf(action));
    if (context->debugActionsRecord) ::Log::Info("Action added to the crash-report record: " + TextOf(action, 4));
}

void CrashReportContext::TrackActionOpenEvent(std::string_view eventName, std::string_view source) {
    AddActionToRecord("OpenEvent", {{"EventName", eventName}, {"Source", source}});
}
void CrashReportContext::TrackActionEventDecision(std::string_view eventName, std::string_view decision) {
    AddActionToRecord("EventDecision", {{"EventName", eventName}, {"DecisionMade", decision}});
}
void CrashReportContext::TrackActionOpenInventory(const PlayerStateData* hero) {
    using Items = std::vector<ItemSerializableData>;
    // Without a hero the action is still recorded, with two empty lists. As one branch is a
    // temporary, the conditional yields a copy of the items.
    AddActionToRecord("OpenInventory", {{"InventoryItemNames", NamesOf(hero ? hero->Inventory : Items())},
                                        {"BackpackItemNames", NamesOf(hero ? hero->backPack : Items())}});
}
void CrashReportContext::TrackActionAddCurse(const Modifier* modifier, std::string_view source) {
    AddActionToRecord("AddCurse",
                      {{"AddedCurseName", modifier ? modifier->name : "Null Modifier"}, {"Source", source}});
}
void CrashReportContext::TrackActionCheckCurse(const Modifier* modifier, std::string_view source) {
    AddActionToRecord("CheckCurse", {{"CurseName", modifier ? modifier->name : "Null Modifier"}, {"Source", source}});
}
void CrashReportContext::TrackActionRemoveCurse(const Modifier* modifier, std::string_view source) {
    AddActionToRecord("RemoveCurse",
                      {{"RemovedCurseName", modifier ? modifier->Name() : "Null Modifier"}, {"Source", source}});
}
void CrashReportContext::TrackActionLevelUp(const Perks& perkOptions) {
    AddActionToRecord("LevelUp", {{"PerkOptions", NamesOf(perkOptions)}});
}
// The options are repeated here, so the entry still reads whole after the matching LevelUp has
// dropped out of the record.
void CrashReportContext::TrackActionConfirmLevelUp(const Perk* chosenPerk, bool reRolled, const Perks& perkOptions) {
    AddActionToRecord(
        "ConfirmLevelUp",
        {{"PerkOptions", NamesOf(perkOptions)}, {"ChosenPerk", NameOfPerk(chosenPerk)}, {"ReRolled", reRolled}});
}
void CrashReportContext::TrackActionOpenEncounter(const Names& enemyNames, std::string_view openedFrom) {
    AddActionToRecord("OpenEncounter", {{"EnemyNames", enemyNames}, {"OpenedFrom", openedFrom}});
}
void CrashReportContext::TrackActionOpenShop(const Names& availableItemNames) {
    AddActionToRecord("OpenShop", {{"AvailableItemNames", availableItemNames}});
}
void CrashReportContext::TrackActionClosedShop(const Names& purchasedItemNames, const Names& upgradedItemNames) {
    AddActionToRecord("ClosedShop",
                      {{"PurchasedItemNames", purchasedItemNames}, {"UpgradedItemNames", upgradedItemNames}});
}
void CrashReportContext::TrackActionEncounterEnded(std::string_view droppedItemName) {
    AddActionToRecord("EncounterEnded", {{"DroppedItemName", droppedItemName}});
}
void CrashReportContext::TrackActionItemPurchased(std::string_view itemName) {
    AddActionToRecord("ItemPurchased", {{"PurchasedItemName", itemName}});
}
void CrashReportContext::TrackActionPerkAdded(const Perk* perk, std::string_view source) {
    AddActionToRecord("PerkAdded", {{"AddedPerkName", NameOfPerk(perk)}, {"Source", source}});
}
void CrashReportContext::TrackActionPopupOpened(std::string_view popupName) {
    AddActionToRecord("PopupOpened", {{"PopupName", popupName}});
}
// Has an action name of its own, so the record tells a popup that was pending from one opened
// directly.
void CrashReportContext::TrackActionPendingPopupOpened(std::string_view popupName) {
    AddActionToRecord("PendingPopupOpened", {{"PopupName", popupName}});
}
void CrashReportContext::TrackActionPopupClosed(std::string_view popupName) {
    AddActionToRecord("PopupClosed", {{"PopupName", popupName}});
}
void CrashReportContext::TrackActionPopupDecision(std::string_view popupName, std::string_view decision) {
    AddActionToRecord("PopupDecision", {{"PopupName", popupName}, {"DecisionMade", decision}});
}
