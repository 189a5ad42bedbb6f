// The weekly league of ranked arena runs. A week is a version of its leaderboard, on which the scores are the players'
// points; whoever joins begins with ten.
//
// The account counts. What the league knows follows it: at the end of each run, and when the game starts, in case
// nobody answered before.
#pragma once

#include "core/arena_records.h"
#include "core/serializable_dictionary.h"
#include "engine/date.h"
#include "engine/scenes.h"
#include "engine/task.h"
#include "platform/leaderboards.h"

// What the ranked runs of a week come to.
struct LeagueStats {
    std::string favouriteClass; // with the most rounds; empty without any
    int wins = 0, rounds = 0;

    explicit LeagueStats(const SerializableDictionary<std::string, ArenaWinRateState>& byClass);
};

struct ArenaLeaderboardFetchData {
    std::vector<LeaderboardEntry> PlayersData;
    std::optional<LeaderboardEntry> PlayerData; // the own one; none for somebody who hasn't joined
    bool FetchSucceeded = false;
};

class ArenaLeaderboardManager : public Component, public Single<ArenaLeaderboardManager> {
public:
    REFLECTED_TYPE(ArenaLeaderboardManager)

    static constexpr const char* LEADERBOARD_ID = "arena_weekly_reset";
    static constexpr int RangeLimit = 10; // places above and below the player's

    TimeSpan RemainingTime() const; // until the week ends; zero also while that isn't known

    void Setup(); // with every account
    void RegisterToLeaderboard();
    void UpdateElo(); // tells the league in the background, and fetches new opponents

    // False when nobody answered; nothing has changed then.
    static Task<bool> JoinCurrentLeague();
    static Task<bool> UpdateArenaOpponents(); // for all ten rounds
    static Task<ArenaLeaderboardFetchData> GetPlayersInLeaderboard(bool topTen);

protected:
    void Awake() override;

private:
    Task<> WatchLeague();
    Task<> SetupLeaderboardReset();
    Task<> SubmitElo();

    Date nextReset; // UTC
    TaskHandle watching, submitting;
};
