/*
 * Keeps each board in the save file as one text for each period, under the day on which the period
 * began. A reset needs no work of its own: once the clock enters a new period, reads and writes
 * use a new key, and the old text stays for PastScores. Changes read the whole version, sort it
 * and write it back, so the kept order is the ranking and Entries only numbers it. The service's
 * methods wait for the network first and, except for Versions, need a signed-in player.
 */
#include "platform/local/local_leaderboards.h"

#include "engine/reflect.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"

namespace {

struct Rules {
    bool addsUp;        // else the better score stays
    bool lowestIsFirst; // as for times
    TimeSpan period;    // from reset to reset
};

const std::map<std::string, Rules> rulesOfBoards = {
    {"daily_run_leaderboard", {.addsUp = false, .lowestIsFirst = true, .period = 24h}},
    {"arena_weekly_reset", {.addsUp = true, .lowestIsFirst = false, .period = 7 * 24h}},
};

// Read and Write both come through here, so a board without rules throws before anything is kept
// for it.
const Rules& RulesOf(const std::string& board) {
    auto found = rulesOfBoards.find(board);
    if (found == rulesOfBoards.end()) throw ServiceError(ServiceFailure::NotAvailable);
    return found->second;
}

// The saved form of an entry. Name and rank are left out because Entries works them out at each
// read, so a renamed player shows the new name at once.
struct Score {
    std::string playerId;
    double score = 0;
    std::string metadata; // empty for none
    REFLECT(Score, void, playerId, score, metadata)
};
struct Version {
    std::vector<Score> scores; // the first place first
    REFLECT(Version, void, scores)
};

constexpr std::string_view versionId = "yyyy-MM-dd"; // the day on which it began

// Periods are counted from the minimum date, which is a Monday.
Date CurrentStart(const Rules& rules) {
    auto sinceMonday = Calendar::UtcNow().time_since_epoch();
    // The remainder is the time gone by in the current period. On a Wednesday at 15:00 that is 63
    // hours for the weekly board, which leads back to Monday 00:00, while the daily board takes
    // off 15 hours.
    return Date(sinceMonday - sinceMonday % rules.period);
}

Version ReadVersion(const std::string& board, const std::string& id) {
    Version version;
    auto kept = Preferences::GetSaveFile().Read(board, id);
    // A period in which nobody has scored yet has no text and gives an empty version.
    if (kept) FromSaveText(std::get<std::string>(*kept), version);
    return version;
}
Version Read(const std::string& board) { return ReadVersion(board, DateText(CurrentStart(RulesOf(board)), versionId)); }
void Write(const std::string& board, const Version& version) {
    Preferences::GetSaveFile().Write(board, DateText(CurrentStart(RulesOf(board)), versionId), ToSaveText(version));
}

void Sort(const Rules& rules, std::vector<Score>& scores) {
    // Stable, so players with equal scores keep the order they had, and a newcomer, added at the
    // end, ranks behind those with the same score.
    std::stable_sort(scores.begin(), scores.end(),
                     [&](auto& a, auto& b) { return rules.lowestIsFirst ? a.score < b.score : a.score > b.score; });
}

auto FindScore(std::vector<Score>& scores, const std::string& playerId) {
    return std::find_if(scores.begin(), scores.end(), [&](auto& entry) { return entry.playerId == playerId; });
}

std::map<std::string, std::function<void()>> others; // who play on it, by board

std::vector<LeaderboardEntry> Entries(const std::string& board) {
    // Runs before the scores are read, so whatever the others score now is already in the answer.
    if (auto playing = others.find(board); playing != others.end()) playing->second();
    std::vector<LeaderboardEntry> entries;
    // The rank is the number of entries made so far: it starts at 0, and equal scores still get
    // different ranks.
    for (auto& score : Read(board).scores)
        entries.push_back({.playerId = score.playerId,
                           .playerName = LocalAccounts::NameOf(score.playerId),
                           .rank = int(entries.size()),
                           .score = score.score,
                           .metadata = score.metadata.empty() ? std::nullopt : std::optional(score.metadata)});
    return entries;
}

LeaderboardEntry EntryOf(const std::string& playerId, const std::vector<LeaderboardEntry>& entries) {
    for (auto& entry : entries)
        if (entry.playerId == playerId) return entry;
    throw ServiceError(ServiceFailure::NotFound);
}

} // namespace

// The callbacks are kept outside the object, so a new one would otherwise inherit those of an
// earlier one.
LocalLeaderboards::LocalLeaderboards() { others.clear(); }

void LocalLeaderboards::Add(const std::string& board, const std::string& playerId, double score,
                            const std::optional<std::string>& metadata) {
    auto& rules = RulesOf(board);
    auto version = Read(board);
    auto isBetter = [&](double a, double b) { return rules.lowestIsFirst ? a < b : a > b; };

    auto& scores = version.scores;
    // With 90000 kept on the daily board, 85000 replaces it and 95000 leaves it alone. On the
    // weekly board 12 and then -5 make 7.
    auto own = FindScore(scores, playerId);
    // Growing the vector can invalidate the old iterator, so the one that insert answers is used
    // from here on.
    if (own == scores.end()) own = scores.insert(own, {.playerId = playerId, .score = score});
    else if (rules.addsUp) own->score += score;
    else if (isBetter(score, own->score)) own->score = score;
    if (metadata) own->metadata = *metadata;

    // Sorted before it is written, because readers take the kept order as the ranking.
    Sort(rules, scores);
    Write(board, version);
}

// Sets scores as they are given, without the board's rule of adding up or keeping the better one.
// Players on the board who aren't in the list stay as they are.
void LocalLeaderboards::Put(const std::string& board, const std::vector<LeaderboardEntry>& players) {
    auto version = Read(board);
    // Kept to compare with at the end, so that putting the same players again writes nothing.
    auto before = ToSaveText(version);
    for (auto& player : players) {
        auto known = FindScore(version.scores, player.playerId);
        if (known == version.scores.end()) known = version.scores.insert(known, {.playerId = player.playerId});
        known->score = player.score;
        // A player without metadata loses what was kept before.
        known->metadata = player.metadata.value_or("");
    }
    Sort(RulesOf(board), version.scores);
    if (ToSaveText(version) != before) Write(board, version);
}

std::map<std::string, double> LocalLeaderboards::PastScores(const std::string& board, const std::string& playerId) {
    std::map<std::string, double> past;
    auto current = DateText(CurrentStart(RulesOf(board)), versionId);
    for (auto& id : Preferences::GetSaveFile().Keys(board)) {
        // Held in a variable because the iterator from FindScore points into it.
        auto scores = ReadVersion(board, id).scores;
        auto own = FindScore(scores, playerId);
        // The ids have the year first and fixed widths, so comparing them as texts compares the
        // days. The current period is left out because its score can still change.
        if (id < current && own != scores.end()) past[id] = own->score;
    }
    return past;
}

// A second callback for the same board replaces the first.
void LocalLeaderboards::KeepAlive(std::string board, std::function<void()> play) {
    others[std::move(board)] = std::move(play);
}

Task<LeaderboardEntry> LocalLeaderboards::AddScore(std::string board, double score,
                                                   std::optional<std::string> metadata) {
    co_await LocalNetwork::Reach(Request::AddScore);
    auto player = SignedInPlayer();
    Add(board, player, score, metadata);
    // Read again after Add, so the rank already takes in the new score and whatever the others
    // have played since.
    co_return EntryOf(player, Entries(board));
}

Task<LeaderboardEntry> LocalLeaderboards::OwnEntry(std::string board) {
    co_await LocalNetwork::Reach(Request::ReadLeaderboard);
    co_return EntryOf(SignedInPlayer(), Entries(board));
}

Task<std::vector<LeaderboardEntry>> LocalLeaderboards::TopScores(std::string board, int limit) {
    co_await LocalNetwork::Reach(Request::ReadLeaderboard);
    // Called only for its exception, as the answer doesn't depend on who asks.
    SignedInPlayer();
    auto entries = Entries(board);
    // Without the minimum, a limit beyond the number of entries would fill the list up with blank
    // ones.
    entries.resize(std::min(entries.size(), size_t(limit)));
    co_return entries;
}

Task<std::vector<LeaderboardEntry>> LocalLeaderboards::AroundPlayer(std::string board, int range) {
    co_await LocalNetwork::Reach(Request::ReadLeaderboard);
    auto entries = Entries(board);
    // Throws NotFound when the player has no entry, since there is no place to look around from.
    int rank = EntryOf(SignedInPlayer(), entries).rank;
    // With a range of 2, rank 5 keeps ranks 3 to 7, while rank 0 keeps only 0 to 2: the missing
    // side isn't made up for on the other.
    std::erase_if(entries, [&](auto& entry) { return std::abs(entry.rank - rank) > range; });
    co_return entries;
}

Task<LeaderboardVersions> LocalLeaderboards::Versions(std::string board) {
    co_await LocalNetwork::Reach(Request::ReadLeaderboard);
    auto& rules = RulesOf(board);
    auto start = CurrentStart(rules);
    // Both come from one start, so the id and the next reset belong to the same period even if the
    // clock passes a reset meanwhile.
    co_return LeaderboardVersions{.currentId = DateText(start, versionId), .nextReset = start + rules.period};
}
