// Local stand-in for the Leaderboards, kept in the game's own save file.
#pragma once

#include <functional>
#include <map>

#include "platform/leaderboards.h"

class LocalLeaderboards : public Leaderboards {
public:
    bool IsLocal() const override { return true; }
    LocalLeaderboards(); // nobody else plays yet

    Task<LeaderboardEntry> AddScore(std::string board, double score, std::optional<std::string> metadata) override;
    Task<LeaderboardEntry> OwnEntry(std::string board) override;
    Task<std::vector<LeaderboardEntry>> TopScores(std::string board, int limit) override;
    Task<std::vector<LeaderboardEntry>> AroundPlayer(std::string board, int range) override;
    Task<LeaderboardVersions> Versions(std::string board) override;

    // A score of any player (see LocalAccounts::AddPlayer) in the current version.
    static void Add(const std::string& board, const std::string& playerId, double score,
                    const std::optional<std::string>& metadata = {});
    // The same for several, in place of the scores that they had.
    static void Put(const std::string& board, const std::vector<LeaderboardEntry>& players);
    // Of the player, by past versions, the oldest first.
    static std::map<std::string, double> PastScores(const std::string& board, const std::string& playerId);

    // Called before the board is read: others may have played meanwhile.
    static void KeepAlive(std::string board, std::function<void()> play);
};
