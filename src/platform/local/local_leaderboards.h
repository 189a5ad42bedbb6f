// Leaderboards in the game's own store, where the machine's players meet.
#pragma once

#include "platform/leaderboards.h"

class LocalLeaderboards : public Leaderboards {
public:
    Task<LeaderboardEntry> AddScore(std::string board, double score, std::optional<std::string> metadata) override;
    Task<LeaderboardEntry> OwnEntry(std::string board) override;
    Task<std::vector<LeaderboardEntry>> TopScores(std::string board, int limit) override;
    Task<std::vector<LeaderboardEntry>> AroundPlayer(std::string board, int range) override;
    Task<LeaderboardVersions> Versions(std::string board) override;

    // A score of any player (see LocalAccounts::AddPlayer) in the current version.
    static void Add(const std::string& board, const std::string& playerId, double score,
                    const std::optional<std::string>& metadata = {});
};
