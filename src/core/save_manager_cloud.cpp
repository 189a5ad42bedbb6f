// The online copy of the records: when it counts, and what happens when it differs.
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "app/state_selection_popup.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "platform/platform.h"
#include "platform/service_error.h"
#include "services/authorization_manager.h"
#include "services/storage_notice.h"

namespace {

constexpr float longestWaitForCloud = 8;

bool IsSignedIn() { return AuthorizationManager::IsInitialized() && AuthorizationManager::IsAuthorized(); }

// Both must say where they come from, so that an account of an older version is no conflict.
bool AreOfDifferentDevices(const GameState& one, const GameState& other) {
    auto &first = one.createdFromDeviceUID, &second = other.createdFromDeviceUID;
    return !first.empty() && !second.empty() && first != second;
}

// Its text can't be read, or its file has lost it.
bool WasDamaged() {
    return Preferences::Has(SaveManager::GAME_SAVE_PATH) || Preferences::Has(SaveManager::CHARACTER_SAVE_PATH) ||
           !Preferences::GetSaveFile().DamagedFile().empty();
}

// What is on the device counts: the next copy makes up for one that didn't arrive.
Task<> WriteOnline(std::map<std::string, std::string> texts) {
    try {
        co_await Platform::Get().cloudSave->Save(std::move(texts));
    } catch (const ServiceError& error) {
        Log::Warning(std::string("the account could not be copied online: ") + error.what());
    }
}

} // namespace

bool SaveManager::MayWriteOnline() const {
    return cloudIsSettled && IsSignedIn() && AuthorizationManager::IsAccountChecked() && !HasPendingStateConflicts();
}

void SaveManager::SaveOnline(std::map<std::string, std::string> texts) {
    Tasks::Start(nullptr, WriteOnline(std::move(texts)));
}

void SaveManager::SaveArenaInventories() {
    if (GameState && IsSignedIn())
        SaveOnline({{CLOUD_SAVE_ARENA_INVENTORY_PATH_V2, ToSaveText(GameState->arenaRoundPlayerInventories)}});
}

Task<> SaveManager::Setup() {
    Records local;
    bool hasLocal = GetStateFromLocalSave(local);
    auto cloud = co_await ReadCloud();
    if (!hasLocal && WasDamaged()) StorageNotice::Tell(cloud && cloud->GameState ? "storage_copy" : "storage_lost");
    if (!hasLocal && cloud && cloud->GameState) {
        Preferences::SetInt(HAS_TO_CHECK_PENDING_STATE_CONFLICTS, 0);
        cloudIsSettled = true;
        LoadLocalData(std::move(*cloud));
    } else {
        // An account that is new or was damaged must not replace one online that nobody can see now, nor one that
        // is there without a question.
        if (!hasLocal) local = {GetNewGameState(), nullptr};
        if (!hasLocal || !local.isWhole) Preferences::SetInt(HAS_TO_CHECK_PENDING_STATE_CONFLICTS, 1);
        if (cloud) Compare(*local.GameState, local.playerStateData, *cloud);
        LoadLocalData(std::move(local));
    }
    SaveGameState(true);
    initialized = true;
}

// None: nobody can say what is there. That is not the same as an empty answer, after which this
// device's copy is the only one.
Task<std::optional<SaveManager::Records>> SaveManager::ReadCloud() {
    cloudIsSettled = false;
    std::optional<Records> answer;
    if (!IsSignedIn()) co_return answer;
    try {
        answer = co_await WithTimeout(GetStateFromCloudSave(), longestWaitForCloud);
        if (!answer) Log::Warning("the online copy of the account didn't come in time");
    } catch (...) {
        ReportServiceException("the online copy of the account");
    }
    co_return answer;
}

Task<SaveManager::Records> SaveManager::GetStateFromCloudSave() {
    std::vector<std::string> keys{CLOUD_CHARACTER_SAVE_PATH, CLOUD_GAME_SAVE_PATH};
    auto items = co_await Platform::Get().cloudSave->Load(keys);
    auto& account = items[CLOUD_GAME_SAVE_PATH];
    auto records = ReadCloudTexts(account.value, items[CLOUD_CHARACTER_SAVE_PATH].value);
    if (records.GameState && account.created) records.GameState->stateCreationDate = DateText(*account.created);
    if (records.GameState && account.modified) records.GameState->lastUpdateDate = DateText(*account.modified);
    co_return records;
}

SaveManager::Records SaveManager::ReadCloudTexts(const std::string& account, const std::string& hero) {
    Records records;
    if (account.empty()) return records;
    records.GameState = std::make_unique<::GameState>();
    auto readable = FromSaveText(account, *records.GameState);
    if (readable == Readable::No) throw std::runtime_error("it cannot be read");
    if (readable == Readable::Partly) BackUp(account, hero);

    auto record = std::make_shared<PlayerStateData>();
    if (hero.empty() || FromSaveText(hero, *record) == Readable::No || record->Class.empty()) return records;
    // Online the account is saved more often than its hero: the copy in there is the newer one.
    records.playerStateData = record;
    for (auto* copy : records.GameState->HeroesUnderWay())
        if ((*copy)->id == record->id) records.playerStateData = *copy;
    return records;
}

void SaveManager::Compare(const ::GameState& local, const HeroRecord& hero, const Records& cloud) {
    cloudIsSettled = true;
    // What was found earlier holds until the player has chosen, with what the copies have become since.
    bool forced = Preferences::GetInt(HAS_TO_CHECK_PENDING_STATE_CONFLICTS) == 1 || HasPendingStateConflicts();
    Preferences::SetInt(HAS_TO_CHECK_PENDING_STATE_CONFLICTS, 0);
    if (!cloud.GameState || !(forced || AreOfDifferentDevices(local, *cloud.GameState))) return;
    SavePref(PENDING_LOCAL_GAME_STATE_KEY, ToSaveText(local));
    SavePref(PENDING_LOCAL_PLAYER_STATE_KEY, hero ? ToSaveText(*hero) : "");
    SavePref(PENDING_CLOUD_GAME_STATE_KEY, ToSaveText(*cloud.GameState));
    SavePref(PENDING_CLOUD_PLAYER_STATE_KEY, cloud.playerStateData ? ToSaveText(*cloud.playerStateData) : "");
    Preferences::SetInt(HAS_PENDING_GAME_STATE_KEY, 1);
}

Task<> SaveManager::CheckStateConflicts(bool forceCheck) {
    // Asked for until it could be done, also beyond the end of the game.
    if (forceCheck) Preferences::SetInt(HAS_TO_CHECK_PENDING_STATE_CONFLICTS, 1);
    auto cloud = co_await ReadCloud();
    if (cloud && GameState) Compare(*GameState, playerStateData, *cloud);
}

bool SaveManager::HasPendingStateConflicts() { return Preferences::GetInt(HAS_PENDING_GAME_STATE_KEY) == 1; }

void SaveManager::PresentPendingStateConflicts() {
    auto* popups = PopupManager::Instance();
    if (!popups || !HasPendingStateConflicts() || Scenes::FindFirst<StateSelectionPopup>()) return;
    ::GameState local, cloud;
    FromSaveText(LoadPref(PENDING_LOCAL_GAME_STATE_KEY), local);
    if (FromSaveText(LoadPref(PENDING_CLOUD_GAME_STATE_KEY), cloud) == Readable::No)
        return ResetStateConflictPrefKeys();

    auto* chooser = popups->OpenPopup<StateSelectionPopup>("StateSelectionPopup");
    chooser->Setup(cloud.stateCreationDate, cloud.lastUpdateDate, cloud.totalPlayTime, local.stateCreationDate,
                   local.lastUpdateDate, local.totalPlayTime);
    chooser->OnLoadLocalStateConfirmed.Add(this, &SaveManager::ChooseLocalCopy);
    chooser->OnLoadCloudStateConfirmed.Add(this, &SaveManager::ChooseCloudCopy);
}

// The device's copy was played on since the conflict was found: what is current goes on.
void SaveManager::ChooseLocalCopy() {
    ResetStateConflictPrefKeys();
    SaveGameState(true);
    StartAnew();
}

void SaveManager::ChooseCloudCopy() {
    auto cloud = ReadCloudTexts(LoadPref(PENDING_CLOUD_GAME_STATE_KEY), LoadPref(PENDING_CLOUD_PLAYER_STATE_KEY));
    Game().playerState = nullptr;
    LoadLocalData(std::move(cloud));
    WriteNow(); // first, so that a kill loses neither the copy nor the question
    ResetStateConflictPrefKeys();
    SaveGameState(true);
    StartAnew();
}

void SaveManager::StartAnew() {
    auto& game = Game();
    game.ValidateState();
    PopupManager::Instance()->CloseAllPopups(true);
    game.GoToMenu();
}

void SaveManager::ResetStateConflictPrefKeys() {
    Preferences::SetInt(HAS_PENDING_GAME_STATE_KEY, 0);
    for (auto* key : {PENDING_LOCAL_GAME_STATE_KEY, PENDING_LOCAL_PLAYER_STATE_KEY, PENDING_CLOUD_GAME_STATE_KEY,
                      PENDING_CLOUD_PLAYER_STATE_KEY})
        DeletePref(key);
}
