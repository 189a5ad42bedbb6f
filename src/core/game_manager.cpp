// Start, repair and look-ups of the game manager; a run's life is in game_manager_run.cpp.
#include "core/game_manager.h"

#include "app/generic_pool_manager.h"
#include "app/particle_ui_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/class_unlocks.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/resources_manager.h"
#include "core/save_manager.h"
#include "core/settings_state.h"
#include "engine/app.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/text/letter_case.h"
#include "gifts/gifts_messages_manager.h"
#include "items/item_data.h"
#include "modes/daily_run_manager.h"
#include "platform/service_error.h"
#include "run/run.h"
#include "services/authorization_manager.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"
#include "services/network_manager.h"
#include "services/online_services_manager.h"
#include "services/remote_config_manager.h"
#include "services/time_utils.h"
#include "start/account_repair.h"
#include "zones/zone_manager.h"

// Brings the game up step by step and afterwards answers where it stands. Awake claims the single
// instance, loads the class and inventory definitions and hooks the application events; Start then
// launches StartGame as a task, which sets up the services, loads the account, repairs it and only
// then raises initialized. Code that runs before that point must cope with a null saveManager, as
// CurrentGameState and CurrentPlayerState do. A hero is read either from the live state of the run
// or from the record in saveManager, depending on whether his kind of run is saved.
REFLECTION_TYPE(GameManager, Component, sceneTrantitionManager, particleUIManager, PoolCanvas, allPooleableObjects,
                ResurrectHPPercentage)

namespace {

// The game starts whatever the network does: a service that takes longer goes on beside the game.
constexpr double longestWaitForServices = 10;

void ReportFailure(const char* what) {
    CrashReportContext::Log(what);
    ReportServiceException(what);
}

// Swallows whatever the set-up throws after reporting it, so a service that fails counts as
// finished and the next one gets its turn.
template <class Manager> Task<> SetUp(Ref<Manager> manager, const char* failure) {
    try {
        co_await manager->Setup();
    } catch (...) {
        ReportFailure(failure);
    }
}

// Ends with the set-up, or with the time for it.
template <class Manager> Task<> Started(const char* failure, double deadline) {
    // The set-up runs as a task of the manager itself, so when the deadline ends the waiting here,
    // the task goes on. The deadline is a point in unscaled time, not a duration, so callers that
    // pass the same one share it: if the first service takes 7 of 10 seconds, the others have 3
    // left between them.
    auto* manager = Manager::Instance();
    if (!manager) co_return;
    auto setUp = manager->StartTask(SetUp<Manager>(manager, failure));
    co_await Until([&] { return !IsRunning(setUp) || Clock::unscaledTime >= deadline; });
}

// The first definition of a class wins, as emplace leaves an existing entry alone; a second one is
// logged and left out.
GameManager::ClassDefinitions LoadClasses(const char* folder) {
    GameManager::ClassDefinitions classes;
    for (auto& definition : Definitions::Folder<ClassScriptable>(folder))
        if (!classes.emplace(definition->Class, definition).second)
            Log::Error(definition->path + " is of the same class as another one in its folder");
    return classes;
}

// The case of the name does not matter. The error is also logged when the name is a valid
// PlayerClass but the given folder has no definition for it.
Shared<ClassScriptable> FindClass(const GameManager::ClassDefinitions& classes, std::string_view name) {
    auto playerClass = FromName<PlayerClass>(UpperCase(std::string(name)));
    auto found = playerClass ? classes.find(*playerClass) : classes.end();
    if (found != classes.end()) return found->second;
    Log::Error("Failed to parse '" + std::string(name) + "' into a valid PlayerClass enum.");
    return nullptr;
}

} // namespace

// playerState and EncounterData are references into *run, so run must stay declared before them in
// the class: members are initialised in order of declaration. As run is const, the references hold
// for the whole life of the manager.
GameManager::GameManager() : run(std::make_unique<Run>()), playerState(run->hero), EncounterData(run->encounter) {}
GameManager::~GameManager() = default;

void GameManager::Awake() {
    // A second instance leaves before it loads or subscribes to anything.
    if (!ClaimInstance(this)) return GetObject().Destroy();
    GetObject().SurviveSceneChanges();

    deravClassesMap = LoadClasses("ClassData");
    arenaDeravClassesMap = LoadClasses("ArenaClassData");
    // Keys are stored in upper case, but GetInventories looks its key up as given, so callers must
    // pass upper case. If two names differ only in case, the later one replaces the earlier.
    for (auto& inventories : Definitions::Folder<StartingInventories>("StartingInventory"))
        startingInventoriesMap[UpperCase(inventories->name)] = inventories;

    UpdateTargetFrameRate();
    Input::multiTouch = false;
    Application::OnPause.Add(this, &GameManager::SaveAll);
    Application::OnQuit.Add(this, &GameManager::SaveAll);
    Application::OnFocus.Add(this, &GameManager::OnFocusChanged);

    timeUtils = std::make_shared<TimeUtils>();
    resourcesManager = std::make_unique<ResourcesManager>();
    if (PoolCanvas) poolManager = std::make_unique<GenericPoolManager>(*PoolCanvas, allPooleableObjects);
}

void GameManager::Start() {
    App::OnReload.Add(this, [this] { // after the registries, which have woken by now
        if (EncounterData) EncounterData->MakeEnemies();
    });
    StartTask(StartGame());
}

Task<> GameManager::StartGame() {
    OnGameInitializationBegun.Raise();

    double deadline = Clock::time + 2;
    if (auto* network = NetworkManager::Instance()) {
        network->CheckNetworkReachability();
        while (!network->Initialized() && Clock::time < deadline) co_await NextFrame();
    }

    // One deadline for all three services, so together they hold up the start for about ten
    // seconds at most.
    deadline = Clock::unscaledTime + longestWaitForServices;
    co_await Started<OnlineServicesManager>("OnlineServicesManager Initialization Error", deadline);
    co_await Started<AuthorizationManager>("AuthorizationManager Initialization Error", deadline);
    co_await Started<CrashReportContext>("CrashReportContext Initialization Error", deadline);

    // From here on saveManager exists, but its GameState may still be null until Setup is through.
    // Unlike the services, this is awaited without a time limit, because ValidateState works on
    // the loaded records.
    saveManager = std::make_unique<SaveManager>();
    co_await saveManager->Setup();

    // Counted afresh, since loading the account may have used up the earlier deadline.
    deadline = Clock::unscaledTime + longestWaitForServices;
    co_await Started<RemoteConfigManager>("RemoteConfigManager Initialization Error", deadline);
    co_await Started<GameAnalyticsManager>("GameAnalyticsManager Initialization Error", deadline);
    try {
        if (auto* gifts = GiftsMessagesManager::Instance()) gifts->CheckForMessageGiftIfNecessary();
    } catch (...) {
        ReportFailure("GiftsMessagesManager Error");
    }
    if (auto* day = DailyRunManager::Instance()) Log::Guard("daily run", [&] { day->InitializeDailyRun(); });

    // Must come before initialized is set: the menu waits for that flag and so sees only repaired
    // records.
    ValidateState();
    initialized = true;
    StartTask(FakeTimerRoutine());
    OnGameInitializationCompleted.Raise();
}

void GameManager::ValidateState() {
    AccountRepair(*saveManager).Run();
    CrashReportContext::UpdateInternetConnectionKeyMetadata();
    CrashReportContext::UpdateAuthorizationManagerCurrentStateKeyMetadata();
    CrashReportContext::UpdateServicesInitializationStateKeyMetadata();
}

void GameManager::MigrateQuests(const std::vector<std::string>& questNames) {
    AccountRepair(*saveManager).MigrateQuests(questNames);
}

Task<> GameManager::FakeTimerRoutine() {
    for (;;) {
        // Measures how far the clock moved during a wait of one second. Normally that is about a
        // second; if the date is set back by an hour it is about -59 minutes 59 seconds, which is
        // below -1min, so the server is asked for the time again.
        auto before = timeUtils->UtcNow();
        co_await Seconds(1);
        timeUtils->SetFakeUtcNowServer(timeUtils->FakeUtcNowServer() + 1s);
        // The device has slept, or was given another date.
        auto passed = timeUtils->UtcNow() - before;
        if (passed < -1min || passed > 1min) co_await timeUtils->UpdateTimeServerAsync();
    }
}

void GameManager::UpdateTargetFrameRate() {
    bool saves = SettingsState::BatterySaverActive();
    Screen::targetFrameRate = saves ? 30 : 60;
    ParticleSystem::density = saves ? 0.5f : 1;
}

void GameManager::Update() {
    // Takes a sample only when the time lies within the first thousandth after a full hundredth of
    // a second: 12.3405 leaves 0.0005 and counts, 12.345 leaves 0.005 and does not. The second
    // test keeps the division below from a zero delta.
    if (std::fmod(Clock::time, 0.01) > 0.001 || Clock::unscaledDeltaTime <= 0) return;
    currentFPS = 1 / Clock::unscaledDeltaTime;
    // A running mean that needs no sum: with an average of 60 after three samples, a fourth of 40
    // gives 60 + (40 - 60) / 4 = 55.
    averageFPS += (currentFPS - averageFPS) / float(++fpsQuantity);
    CrashReportContext::UpdateAverageFPSsMetadata(std::to_string(std::lround(averageFPS)));
}

// A phone may end a game that is out of sight without another word.
void GameManager::SaveAll() {
    // Also guards the uses of saveManager below, as there is no game state without it.
    if (!CurrentGameState()) return;
    run->CountTime();
    saveManager->WriteNow();
    saveManager->SaveArenaInventories();
}

// Whichever way a scene is left.
void GameManager::OnSceneChange(Scene next) {
    run->CountTime();
    if (CurrentGameState()) saveManager->SaveGameState();
    // The stopwatch begins anew with each arrival on the map and runs on through a battle; scenes
    // not named here leave it as it is.
    auto& played = TimeSpentPlayingFromLastPlayerSave;
    if (next == Scene::MapV2) played.Restart();
    if (next == Scene::Menu || next == Scene::City || next == Scene::Credits) played.Stop();
}

void GameManager::OnFocusChanged(bool gained) {
    if (gained) {
        auto scene = sceneTrantitionManager->CurrentScene(); // perhaps still on its way
        // Start rather than Restart, so the time from before the focus was lost is kept.
        if (scene == Scene::MapV2 || scene == Scene::Battle) TimeSpentPlayingFromLastPlayerSave.Start();
        return;
    }
    SaveAll();
    TimeSpentPlayingFromLastPlayerSave.Stop();
}

GameState* GameManager::CurrentGameState() const { return saveManager ? saveManager->GameState.get() : nullptr; }

// Returns a reference, hence the static empty record for the time before saveManager exists. A
// hero whose run is not saved is found only in playerState, because SetupState does not hand him
// to saveManager.
const HeroRecord& GameManager::CurrentPlayerState() const {
    static const HeroRecord none;
    if (playerState && !playerState->Rules().isSaved) return playerState->record; // for the length of one battle
    return saveManager ? saveManager->playerStateData : none;
}

PlayerState* GameManager::RealCurrentPlayerState() const {
    auto* scene = LiveScene::Current();
    if (!scene || scene == LiveScene::Find(LiveScene::Kind::City)) return nullptr;
    // A scene without a copy of its own works on the run's hero directly, so changes go to
    // playerState.
    auto* copy = scene->LiveState();
    return copy ? copy : playerState.get();
}

GameEventSystem* GameManager::GameEventSystem() const {
    auto* scene = LiveScene::Current();
    return scene ? &scene->GameEventSystem : nullptr;
}

Shared<ZoneDefinition> GameManager::CurrentZoneDefinition() const {
    auto& hero = CurrentPlayerState();
    auto* zones = ZoneManager::Instance();
    if (!hero || !zones) return nullptr;
    return zones->GetZoneByName(hero->zoneLevel);
}

bool GameManager::IsPlayingTutorial() const {
    return CurrentPlayerState() && CurrentPlayerState()->Kind() == RunKind::Tutorial;
}
bool GameManager::InCity() { return LiveScene::Find(LiveScene::Kind::City); }
bool GameManager::InBattle() { return LiveScene::Find(LiveScene::Kind::Battle); }
bool GameManager::InMap() { return LiveScene::Find(LiveScene::Kind::Map); }

const Shared<ClassScriptable>& GameManager::GetDeravClass(PlayerClass playerClass) const {
    return deravClassesMap.at(playerClass);
}
const Shared<ClassScriptable>& GameManager::GetArenaDeravClass(PlayerClass playerClass) const {
    return arenaDeravClassesMap.at(playerClass);
}
Shared<ClassScriptable> GameManager::GetDeravClass(std::string_view className) const {
    return FindClass(deravClassesMap, className);
}
Shared<ClassScriptable> GameManager::GetArenaDeravClass(std::string_view className) const {
    return FindClass(arenaDeravClassesMap, className);
}

std::vector<Shared<ClassScriptable>> GameManager::GetDeravClassesUnlocked() const {
    std::vector<Shared<ClassScriptable>> unlocked;
    for (auto& [playerClass, definition] : deravClassesMap)
        if (definition->IsUnlocked()) unlocked.push_back(definition);
    return unlocked;
}
std::vector<Shared<ClassScriptable>> GameManager::DeravSelecteableClasses() const {
    std::vector<Shared<ClassScriptable>> selectable;
    for (auto& [playerClass, definition] : deravClassesMap)
        if (playerClass != PlayerClass::WARRIOR_TUTORIAL) selectable.push_back(definition);
    return selectable;
}

bool GameManager::IsClassUnlocked(PlayerClass playerClass) const {
    // Static because the flag below points into it. A class for which ClassUnlockFlag returns null
    // has no flag and counts as unlocked.
    static GameState newcomer; // before there is an account
    auto* flag = ClassUnlockFlag(CurrentGameState() ? *CurrentGameState() : newcomer, playerClass);
    return !flag || *flag;
}

const std::vector<Shared<ItemData>>& GameManager::GetInventories(const std::string& key) const {
    return startingInventoriesMap.at(key)->inventories;
}
std::vector<Shared<ItemData>> GameManager::GetAllInventories() const {
    std::vector<Shared<ItemData>> all;
    for (auto& [key, definition] : startingInventoriesMap)
        all.insert(all.end(), definition->inventories.begin(), definition->inventories.end());
    return all;
}
