/*
 * Keeps the seed of the day and decides which run the dialog offers. InitializeDailyRun fetches a
 * seed, and each success starts a clock that fetches the next one after midnight UTC; regaining
 * focus can start the same fetch. dailySeed, its expiration time and the FetchingNewSeed flag are
 * shared by these tasks and by the dialog. Open goes through RoadToPlay, which prefers an
 * unfinished run to today's seed, and finished times reach the ranking only while their seed is
 * current.
 */
#include "modes/daily_run_manager.h"

#include "app/popup_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "engine/input.h"
#include "engine/log.h"
#include "engine/net/http.h"
#include "modes/custom_run_manager.h"
#include "modes/custom_run_popup.h"
#include "modes/daily_run_leaderboard_popup.h"
#include "modes/daily_run_popup.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/remote_config_manager.h"
#include "services/service_settings.h"
#include "zones/zone_manager.h"

REFLECTION(LeaderboardRunRewards, void, Rewards, GoldReward)
REFLECTION_TYPE(DailyRunManager, Component, completionResourcesRewards, completionGoldReward, leaderboardRunRewards,
                requiredZones)

void DailyRunManager::Awake() {
    // An instance that can't claim the single place must not listen for focus either, or two would
    // fetch.
    if (!ClaimInstance(this)) return;
    Application::OnFocus.Add(this, &DailyRunManager::OnFocusChanged);
}

bool DailyRunManager::IsFeatureEnabled() {
    return AuthorizationManager::IsAuthorized() && RemoteConfigManager::DailyRunEnabled();
}
bool DailyRunManager::IsFeatureUnlocked() const {
    // One completed zone is enough; with an empty list the feature stays locked.
    return std::any_of(requiredZones.begin(), requiredZones.end(),
                       [](auto& zone) { return ZoneManager::IsZoneCompleted(*zone); });
}
bool DailyRunManager::CanPlayDailyRun() const { return IsFeatureEnabled() && HasSeed() && IsFeatureUnlocked(); }
bool DailyRunManager::HasPlayedToday() const {
    auto& played = Account().DailyRunState.PlayedDailyRunStatesBySeed;
    return std::find(played.begin(), played.end(), dailySeed) != played.end();
}

// Rounds down to the start of the day and adds one: at 17:20 UTC this is the coming midnight, 6:40
// away. At midnight exactly it is already the following one.
static Date NextMidnight() { return std::chrono::floor<std::chrono::days>(Calendar::UtcNow()) + 24h; }
TimeSpan DailyRunManager::TimeLeft() { return NextMidnight() - Calendar::UtcNow(); }

// ---- A new seed every day

void DailyRunManager::InitializeDailyRun() {
    if (IsFeatureEnabled()) StartTask(TryGenerateRunData());
}

Task<> DailyRunManager::TryGenerateRunData() {
    // Raised before the first wait, since the clock and the focus handler both check it to avoid a
    // second fetch.
    FetchingNewSeed = true;
    if (IsPopupOpen()) openedDailyRunPopup->Need<DailyRunPopup>().SetAsWaitingForNewSeedView(true);
    try {
        auto next = co_await TryFetchSeed();
        // At the first fetch dailySeed is empty and TryFetchSeed never returns an empty seed, so
        // the loop is skipped. Later it asks again every three seconds until the seed differs.
        while (next == dailySeed) { // the server's day is still yesterday
            co_await UnscaledSeconds(3);
            next = co_await TryFetchSeed();
        }
        dailySeed = next;
        dailyRunExpirationTime = NextMidnight();
        // A fetch started by focus can find the old clock still running. It is stopped so that
        // only one waits for the next midnight.
        StopTask(currentDailyRefreshWaitingRoutine);
        currentDailyRefreshWaitingRoutine = StartTask(WaitForNextDay());
        LiveScene::Tell(LiveScene::Kind::City, OnStateModificatedEvent()); // whatever points at it
    } catch (const std::exception& error) {
        // Yesterday's run can still be played.
        Log::Info(std::string("there is no new run of the day: ") + error.what());
    }
    // Reached after success and failure alike, as the catch above swallows the error. It must come
    // before ShowRun, which hands the flag to the dialog.
    FetchingNewSeed = false;
    if (IsPopupOpen()) ShowRun();
}

Task<std::string> DailyRunManager::TryFetchSeed() {
    std::string seed;
    // A configured backend address is asked directly with the player's access token; otherwise the
    // platform's own backend gives the seed.
    if (auto address = ServiceSettings::Get().backendAddress; !address.empty()) {
        Http::Request request{address + "/random/seed"};
        request.headers.emplace_back("Authorization", "Bearer " + Platform::Get().accounts->AccessToken());
        auto answer = co_await Http::Send(request);
        if (answer.result != Http::Result::Success) throw std::runtime_error(answer.error);
        seed = answer.body;
    } else seed = co_await Platform::Get().backend->DailySeed();
    // An empty seed means "no run" everywhere else, so it is turned into a failure and never
    // stored.
    if (seed.empty()) throw ServiceError(ServiceFailure::NotFound);
    co_return seed;
}

Task<> DailyRunManager::WaitForNextDay() {
    while (Calendar::UtcNow() < dailyRunExpirationTime) co_await UnscaledSeconds(1);
    if (!FetchingNewSeed) StartTask(TryGenerateRunData());
}

// Whoever comes back after a failure, or after a night in which the phone slept.
void DailyRunManager::OnFocusChanged(bool gained) {
    // A failed fetch leaves the expiration time in the past, so the next return to the game tries
    // again. Without a first seed nothing is tried here.
    if (gained && HasSeed() && !FetchingNewSeed && Calendar::UtcNow() >= dailyRunExpirationTime)
        StartTask(TryGenerateRunData());
}

// ---- Its dialog

bool DailyRunManager::IsPopupOpen() const { return openedDailyRunPopup && !openedDailyRunPopup->IsClosing(); }

std::string DailyRunManager::RoadToPlay() const {
    auto& days = Account().DailyRunState;
    auto& begun = days.PlayedDailyRunStatesBySeed;
    auto* last = begun.empty() ? nullptr : days.LatestDailyRunStatesBySeed.Find(begun.back());
    // Only the seed begun last counts, and only while its RunData is still there. If yesterday's A
    // has run data and today's is B, this gives A; once A's data is gone, it gives B.
    return last && last->RunData ? begun.back() : dailySeed;
}

void DailyRunManager::Open() {
    // Without a connection dailySeed is empty, so an unfinished seed differs from it and opens.
    bool isUnderWay = RoadToPlay() != dailySeed; // a road that was begun needs no server
    if (isUnderWay || CanPlayDailyRun()) OpenDailyRunPopup();
    else PopupManager::Instance()->OpenPopup("DailyRunStatusPopup");
}

void DailyRunManager::OpenDailyRunPopup() {
    openedDailyRunPopup = PopupManager::Instance()->OpenPopup<CustomRunPopup>("DailyRunPopup");
    // Giving up an earlier road draws the dialog again, and RoadToPlay then falls back to today's
    // seed.
    openedDailyRunPopup->OnGivenUp.Add(this, &DailyRunManager::ShowRun);
    ShowRun();
    CheckOnlineName();
}

void DailyRunManager::ShowRun() {
    auto seed = RoadToPlay();
    if (seed.empty()) { // the road that was given up was all there is without a connection
        openedDailyRunPopup->Close();
        return Open();
    }
    auto hero = CustomRunManager::CreateDeravData(seed, true);
    openedDailyRunPopup->Setup(hero);
    auto& rest = openedDailyRunPopup->Need<DailyRunPopup>();
    // Must be set before SetupRewards, which picks its message by it. Without a seed of today
    // there is nothing to compare with, and the run counts as today's.
    rest.isOfToday = !HasSeed() || seed == dailySeed;
    // A best time exists for this seed, so its first win has already paid.
    rest.SetupRewards(CustomRunManager::BestTime(*hero).has_value());
    rest.SetAsWaitingForNewSeedView(FetchingNewSeed);
}

// Only players with a name take part: the ranking shows it.
void DailyRunManager::CheckOnlineName() {
    if (!Account().PlayerArenaName.empty() || nameDialog) return;
    nameDialog = PopupManager::Instance()->OpenPopup("ChooseYourNamePopup");
    nameDialog->OnBeforeClose.Add(this, [this](BasePopUp*) {
        // Closing the name dialog without a name closes the run's dialog as well.
        if (Account().PlayerArenaName.empty() && IsPopupOpen()) openedDailyRunPopup->Close();
    });
}

// ---- The ranking

void DailyRunManager::OpenDailyRunLeaderboardPopup() {
    PopupManager::Instance()
        ->OpenPopup<DailyRunLeaderboardPopup>("DailyRunLeaderboardPopup")
        ->Setup(dailySeed, leaderboardRunRewards);
}

void DailyRunManager::RegisterDailyTimer(const std::string& seed, TimeSpan bestTime) {
    // The board is today's. Without a connection the seed may still be yesterday's.
    if (seed != dailySeed || Calendar::UtcNow() >= dailyRunExpirationTime) return;
    StartTask(Submit(std::chrono::duration<double, std::milli>(bestTime).count()));
}

Task<> DailyRunManager::Submit(double milliseconds) {
    try {
        co_await Platform::Get().leaderboards->AddScore(DAILY_RUN_LEADERBOARD_ID, milliseconds);
        // Saves only after the score was accepted; a ServiceError skips this line.
        Game().saveManager->SaveGameState();
    } catch (const ServiceError& error) {
        if (error.Failure() != ServiceFailure::NoConnection) Log::Error(error.what());
    }
}
