// The run of the day: one seed for everybody, a race, and something for the first win. A new one comes at midnight,
// UTC. Without a connection when the game starts there is none until the next start.
#pragma once

#include "core/resource_definition.h"
#include "engine/date.h"
#include "engine/scenes.h"
#include "engine/task.h"

class BasePopUp;
class CustomRunPopup;
class ZoneDefinition;

// What a place in the ranking is worth.
struct LeaderboardRunRewards {
    std::vector<ResourceRequirement> Rewards;
    int GoldReward = 0;

    REFLECTED(LeaderboardRunRewards)
};

class DailyRunManager : public Component, public Single<DailyRunManager> {
public:
    REFLECTED_TYPE(DailyRunManager)

    static constexpr const char* DAILY_RUN_LEADERBOARD_ID = "daily_run_leaderboard";

    std::string dailySeed; // of today's run

    // For the first win of a day's seed.
    std::vector<ResourceRequirement> completionResourcesRewards;
    int completionGoldReward = 0;

    void InitializeDailyRun();                          // when the game starts
    static bool IsFeatureEnabled();                     // the player is signed in, and the server wants it
    bool IsFeatureUnlocked() const;                     // the player has come far enough
    bool HasSeed() const { return !dailySeed.empty(); } // today's run is here
    bool CanPlayDailyRun() const;                       // all of that
    bool HasPlayedToday() const;                        // or has at least set out
    bool IsWaiting() const { return CanPlayDailyRun() && !HasPlayedToday(); } // worth a dot
    static TimeSpan TimeLeft();                                               // until the next one
    // Whoever has set out finishes his road first, also after its day.
    std::string RoadToPlay() const;
    void Open(); // its dialog, or the one that says why there is none
    void OpenDailyRunLeaderboardPopup();
    void RegisterDailyTimer(const std::string& seed, TimeSpan bestTime); // among those of all players

protected:
    void Awake() override;

private:
    Task<> TryGenerateRunData();
    static Task<std::string> TryFetchSeed();
    Task<> WaitForNextDay();
    void OnFocusChanged(bool gained);

    void OpenDailyRunPopup();
    void ShowRun();
    bool IsPopupOpen() const;
    void CheckOnlineName();
    static Task<> Submit(double milliseconds);

    std::vector<LeaderboardRunRewards> leaderboardRunRewards; // from the first place on
    std::vector<Shared<ZoneDefinition>> requiredZones;        // one of them must have been won

    bool FetchingNewSeed = false;
    Date dailyRunExpirationTime;
    TaskHandle currentDailyRefreshWaitingRoutine;
    Ref<CustomRunPopup> openedDailyRunPopup;
    Ref<BasePopUp> nameDialog;
};
