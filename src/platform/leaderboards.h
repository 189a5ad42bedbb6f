// Rankings of the players: "daily_run_leaderboard" (time in milliseconds) and
// "arena_weekly_reset" (Elo). A board starts anew at each reset.
#pragma once

#include <string>
#include <vector>

#include "engine/date.h"
#include "engine/task.h"

struct LeaderboardEntry {
    std::string playerId;
    std::string playerName; // with its suffix
    int rank = 0;           // from 0
    double score = 0;
    std::optional<std::string> metadata; // JSON text
};

struct LeaderboardVersions {
    std::string currentId; // sorts behind those that are over
    Date nextReset;        // UTC
};

// A failure tells NoConnection and NotFound (the player has no entry) from all others.
class Leaderboards {
public:
    virtual ~Leaderboards() = default;

    virtual bool IsLocal() const { return false; } // no server pays for places in the run of the day then

    // Answers the player's entry as it stands then. The board decides what a further score
    // does: on "arena_weekly_reset" scores add up, on the other the best one stays.
    virtual Task<LeaderboardEntry> AddScore(std::string board, double score,
                                            std::optional<std::string> metadata = {}) = 0;
    virtual Task<LeaderboardEntry> OwnEntry(std::string board) = 0;
    virtual Task<std::vector<LeaderboardEntry>> TopScores(std::string board, int limit) = 0;
    // The player's own entry and up to so many on each side of it.
    virtual Task<std::vector<LeaderboardEntry>> AroundPlayer(std::string board, int range) = 0;
    virtual Task<LeaderboardVersions> Versions(std::string board) = 0;
};
