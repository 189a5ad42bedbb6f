/*
 * Keeps the account in step with the weekly leaderboard and fetches rivals for ranked runs. A
 * watching task learns when the week ends and has ArenaManager reset the points once the joined
 * week is over. Joining takes the league's score into the account; from then on the account leads,
 * and SubmitElo sends the difference between the two. Opponents are redrawn after that and during
 * matchmaking. The joined version in the account ties these paths together: while it is empty,
 * nothing is submitted or reset.
 */
#include "arena/arena_leaderboard_manager.h"

#include "arena/arena_manager.h"
#include "arena/local_league.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/random.h"
#include "platform/platform.h"
#include "services/remote_config_manager.h"

REFLECTION_TYPE(ArenaLeaderboardManager, Component)

namespace {

constexpr double firstElo = 10;

Leaderboards& Boards() { return *Platform::Get().leaderboards; }

// To be without a connection is nothing unusual.
bool IsOffline(const std::exception& error) {
    auto* service = dynamic_cast<const ServiceError*>(&error);
    return service && service->Failure() == ServiceFailure::NoConnection;
}
void Report(const std::string& where, const std::exception& error) {
    if (!IsOffline(error)) Log::Error(where + error.what());
}

} // namespace

LeagueStats::LeagueStats(const SerializableDictionary<std::string, ArenaWinRateState>& byClass) {
    // Starts below zero so that even a class with no rounds can be chosen; on a tie the earlier
    // one in the dictionary stays.
    int most = -1;
    for (auto& [className, state] : byClass) {
        int played = state.roundWins + state.roundLosses;
        wins += state.roundWins;
        rounds += played;
        if (played > most) most = played, favouriteClass = className;
    }
}

void ArenaLeaderboardManager::Awake() {
    if (!ClaimInstance(this)) return;
    LocalLeague::Open();
}

// May be called again for another account: the old watcher is stopped before a new one starts.
void ArenaLeaderboardManager::Setup() {
    RegisterToLeaderboard();
    StopTask(watching);
    watching = StartTask(WatchLeague());
}

void ArenaLeaderboardManager::RegisterToLeaderboard() {
    if (Account().TownHallUpgrades.isArenaUpgraded()) UpdateElo();
}

// ---- The end of a week

TimeSpan ArenaLeaderboardManager::RemainingTime() const {
    return std::max(TimeSpan(0), nextReset - Calendar::UtcNow());
}

// Asks, waits at least ten seconds, then looks at the clock every second until the reset. After a
// failed request, or while the service still reports a week that has ended, nextReset lies in the
// past and the next request follows after those ten seconds.
Task<> ArenaLeaderboardManager::WatchLeague() {
    constexpr float untilNextTry = 10;
    for (;;) {
        co_await SetupLeaderboardReset();
        co_await Seconds(untilNextTry);
        while (Calendar::UtcNow() < nextReset) co_await Seconds(1);
    }
}

Task<> ArenaLeaderboardManager::SetupLeaderboardReset() {
    try {
        auto versions = co_await Boards().Versions(LEADERBOARD_ID);
        nextReset = versions.nextReset;
        // A reference into the account: ResetArenaElo empties it, so the next pass finds no joined
        // week and doesn't reset twice.
        auto& joined = Account().currentLeaderboardVersion;
        bool endsNow = nextReset < Calendar::UtcNow(); // the next one isn't open yet
        // One of the future stays: the clock may only be behind until the phone has a network again.
        if (!joined.empty() && (endsNow || joined < versions.currentId)) ArenaManager::ResetArenaElo();
    } catch (const std::exception& error) {
        Report("Error al obtener la información del leaderboard: ", error);
    }
}

// ---- Points

// Scores add up, so the entry is read first: an answer that was lost doesn't count twice.
Task<bool> ArenaLeaderboardManager::JoinCurrentLeague() {
    try {
        auto versions = co_await Boards().Versions(LEADERBOARD_ID);
        // Already in this week: the points in the account may be ahead of the league's and mustn't
        // be overwritten.
        if (Account().currentLeaderboardVersion == versions.currentId) co_return true;
        std::optional<LeaderboardEntry> entry;
        try {
            entry = co_await Boards().OwnEntry(LEADERBOARD_ID);
        } catch (const ServiceError& error) {
            // Not being in the league yet is the expected case and leads to a first score; other
            // failures go to the outer handler before the account is touched.
            if (error.Failure() != ServiceFailure::NotFound) throw;
        }
        if (!entry) entry = co_await Boards().AddScore(LEADERBOARD_ID, firstElo);
        // One that is over and wasn't noticed, or of a date that was set back.
        if (!Account().currentLeaderboardVersion.empty()) ArenaManager::ResetArenaElo();
        // Must follow the reset, which lowers the points and empties the version.
        Account().currentElo = entry->score;
        Account().currentLeaderboardVersion = versions.currentId;
        Game().saveManager->SaveGameState();
        co_return true;
    } catch (const std::exception& error) {
        Report("", error);
        co_return false;
    }
}

// Two submissions at once could both read the old score and add the same difference, so the
// running one is stopped first.
void ArenaLeaderboardManager::UpdateElo() {
    StopTask(submitting); // the new one reads what has become of it
    submitting = StartTask(SubmitElo());
}

Task<> ArenaLeaderboardManager::SubmitElo() {
    if (Account().currentLeaderboardVersion.empty()) co_return;
    try {
        auto versions = co_await Boards().Versions(LEADERBOARD_ID);
        // The points belong to another week and mustn't be added to this one; the reset check
        // decides what becomes of them.
        if (versions.currentId != Account().currentLeaderboardVersion) {
            co_await SetupLeaderboardReset();
            co_return;
        }
        auto entry = co_await Boards().OwnEntry(LEADERBOARD_ID);
        // Scores add up, so the difference is sent: with 60 in the account and 45 in the league it
        // is 15, and after a loss it is negative. Reading the entry anew makes a repeated call
        // harmless: once 15 has arrived, the difference is 0.
        double gained = Account().currentElo - entry.score;
        if (gained != 0) {
            // The key "fc" is what the ranking dialog reads back from an entry's metadata.
            auto favourite = Json::object({{"fc", LeagueStats(Account().currentArenaWinRateState).favouriteClass}});
            co_await Boards().AddScore(LEADERBOARD_ID, gained, favourite.dump());
            Game().saveManager->SaveGameState();
        }
        co_await UpdateArenaOpponents();
    } catch (const std::exception& error) {
        Report("", error);
    }
}

Task<ArenaLeaderboardFetchData> ArenaLeaderboardManager::GetPlayersInLeaderboard(bool topTen) {
    constexpr int shown = 10;
    ArenaLeaderboardFetchData data;
    try {
        data.PlayerData = co_await Boards().OwnEntry(LEADERBOARD_ID);
        // Ranks count from zero, so 0 to 9 are the first ten; somebody among them sees the top
        // instead of his surroundings.
        bool fromTop = topTen || data.PlayerData->rank < shown;
        if (fromTop) data.PlayersData = co_await Boards().TopScores(LEADERBOARD_ID, shown);
        else data.PlayersData = co_await Boards().AroundPlayer(LEADERBOARD_ID, shown);
        data.FetchSucceeded = true;
    } catch (const std::exception& error) {
        auto* service = dynamic_cast<const ServiceError*>(&error);
        // Replaces the whole answer, so that nothing half-fetched is left in it. Not being in the
        // league counts as success with empty lists, which the dialog shows differently from a
        // failure.
        data = {.FetchSucceeded = service && service->Failure() == ServiceFailure::NotFound}; // not in the league yet
        if (!data.FetchSucceeded) Report("Error fetching Arena leaderboard: ", error);
    }
    co_return data;
}

// ---- Opponents

namespace {

using Builds = std::vector<ArenaSnapshot>;

// Returns a copy without blank builds, and nothing for a round that the player's list doesn't
// reach.
Builds InRound(const ArenaRoundListMemento& player, size_t round) {
    if (round >= player.arenaRoundMementos.size()) return {};
    auto builds = player.arenaRoundMementos[round].mementos;
    std::erase_if(builds, [](auto& build) { return !build || build->Class.empty(); });
    return builds;
}

// One of a player drawn from those who have one for this round; a place to be filled by chance when nobody has.
ArenaSnapshot DrawOpponent(const std::vector<LeaderboardEntry>& players,
                           const std::map<std::string, ArenaRoundListMemento>& builds, size_t round) {
    std::vector<const LeaderboardEntry*> able;
    for (auto& player : players)
        if (auto found = builds.find(player.playerId); found != builds.end() && !InRound(found->second, round).empty())
            able.push_back(&player);
    if (able.empty()) return std::make_shared<ArenaPlayerStateData>();

    // The player is drawn first and the build second, so having several builds for a round doesn't
    // make somebody more likely to be met.
    auto& player = *Chance::Of(able);
    auto candidates = InRound(builds.at(player.playerId), round);
    std::erase_if(candidates, [](auto& build) { return !ArenaManager::FindClass(build->Class); });
    auto opponent = std::make_shared<ArenaPlayerStateData>(*Chance::Of(candidates));
    // Who he is comes from the league entry and not from the build. The points matter later:
    // FinishRound stores them with the result, and CalculateEloRating weighs the round by them.
    opponent->id = player.playerId;
    opponent->playerName = player.playerName;
    opponent->eloRating = player.score;
    return opponent;
}

// The places that nobody has filled are left to chance.
void FillEmptyPlaces() {
    auto& rounds = Account().arenaRoundEnemies.arenaRoundMementos;
    // Builds of an earlier fetch stay; missing rounds and null places are what gets filled.
    rounds.resize(ArenaRoundListMemento::rounds);
    for (auto& round : rounds)
        for (auto& build : round.mementos)
            if (!build) build = std::make_shared<ArenaPlayerStateData>();
}

Task<> FetchOpponents() {
    constexpr size_t most = 8;
    auto players =
        co_await Boards().AroundPlayer(ArenaLeaderboardManager::LEADERBOARD_ID, ArenaLeaderboardManager::RangeLimit);
    auto own = Platform::Get().accounts->PlayerId();
    std::erase_if(players, [&](auto& player) { return player.playerId == own; });
    // Shuffled before the cut to eight; otherwise the same end of the neighbourhood would be taken
    // each time. The swap relies on Range leaving out its upper bound.
    for (size_t i = players.size(); i > 1; i--) std::swap(players[i - 1], players[size_t(Chance::Range(0, int(i)))]);
    players.resize(std::min(players.size(), most));

    std::string ids;
    // Joined with commas and none in front: "a,b,c".
    for (auto& player : players) ids += (ids.empty() ? "" : ",") + player.playerId;
    auto arguments = Json::object({{"playersIds", ids}});
    auto answer = co_await Platform::Get().backend->Call("GetArenaOpponentsByPlayerID", arguments);
    std::map<std::string, ArenaRoundListMemento> builds;
    for (auto& [id, rounds] : answer.items()) ReadValue(rounds, builds[id], JsonForm::Save);

    // Places are written after both requests have been answered, so a lost connection leaves the
    // earlier opponents untouched. Rounds count from zero here, while GetEnemy takes them from
    // one.
    for (size_t round = 0; round < ArenaRoundListMemento::rounds; round++)
        for (size_t place = 0; place < ArenaRoundMemento::slots; place++)
            Game().saveManager->AddEnemyPlayerDataRound(DrawOpponent(players, builds, round), int(round));
}

} // namespace

// False means that there is nobody to fight for now: ranked play is switched off or there is no
// connection. After other errors blank builds fill the gaps and the answer is still true, since
// ChooseOpponent can replace them by chance.
Task<bool> ArenaLeaderboardManager::UpdateArenaOpponents() {
    if (!RemoteConfigManager::PvpEnabled()) co_return false;
    try {
        co_await FetchOpponents();
    } catch (const std::exception& error) {
        if (IsOffline(error)) co_return false;
        Log::Error(std::string(error.what()) + " - filling the spaces with bots");
        FillEmptyPlaces();
    }
    Game().saveManager->SaveGameState();
    co_return true;
}
