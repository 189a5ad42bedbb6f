/*
 * Adds generated rivals to the local backend by wrapping two of its functions and by registering
 * PlayOn for the leaderboard. The rivals' points follow from the clock alone, so PlayOn can run at
 * any time and as often as needed. Their builds are shopped together by a bot when somebody asks
 * for them. Prizes for past weeks are sent as gifts right before the player's gifts are claimed.
 */
#include "arena/local_league.h"

#include "arena/arena_bot.h"
#include "arena/arena_economy_so.h"
#include "arena/arena_leaderboard_manager.h"
#include "arena/arena_tier_info_asset.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "engine/json.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_backend.h"
#include "platform/local/local_leaderboards.h"
#include "platform/platform.h"

REFLECTION_TYPE(LocalLeague, Definition, rivals)

static constexpr auto board = ArenaLeaderboardManager::LEADERBOARD_ID;

void LocalLeague::Open() {
    auto* backend = dynamic_cast<LocalBackend*>(Platform::Get().backend.get());
    auto league = Definitions::Find<LocalLeague>("ArenaRivals");
    // With another backend, or without the definition of the rivals, nothing is hooked in.
    if (!backend || !league) return;
    LocalLeaderboards::KeepAlive(board, [league] { league->PlayOn(); });

    // The function so far has to be fetched before its replacement is registered, because the
    // replacement calls it and adds the rivals to its answer.
    auto buildsOfPlayers = backend->Provide("GetArenaOpponentsByPlayerID", nullptr);
    backend->Provide("GetArenaOpponentsByPlayerID", [=](auto& playerId, auto& arguments) {
        auto builds = buildsOfPlayers(playerId, arguments);
        // Commas on both sides make only whole ids match: "rival Al" isn't found in "rival Alba".
        auto wanted = "," + arguments.at("playersIds").template get<std::string>() + ",";
        for (auto& rival : league->rivals)
            if (wanted.find("," + rival.Id() + ",") != wanted.npos)
                builds[rival.Id()] = Json::parse(ToSaveText(BuildsOf(rival)));
        return builds;
    });
    auto claimGifts = backend->Provide("ClaimGifts", nullptr);
    backend->Provide("ClaimGifts", [=](auto& playerId, auto& arguments) {
        // Before the claim, so that the same call can already hand the prizes over.
        SendPrizes(playerId);
        return claimGifts(playerId, arguments);
    });
}

// Every six hours somebody's bowl is fuller: quickly at first, then slower.
void LocalLeague::PlayOn() const {
    constexpr TimeSpan week = 7 * 24h, step = 6h;
    constexpr int first = 10;
    auto since = Calendar::UtcNow().time_since_epoch() % week; // the first day of all was a Monday
    // Whole steps only, 28 to a week. After 7 of them the root of 7/28 is 0.5, so a rival with 210
    // points stands at 10 + 200 * 0.5 = 110. In the last step, 27/28, it has 206.
    double progress = std::sqrt(double(since / step) / double(week / step));

    std::vector<LeaderboardEntry> entries;
    for (auto& rival : rivals) {
        // Only a rival without a name gets an account, so repeated calls add none twice.
        if (LocalAccounts::NameOf(rival.Id()).empty()) LocalAccounts::AddPlayer(rival.Id(), rival.name);
        entries.push_back({.playerId = rival.Id(),
                           .score = std::round(first + (rival.points - first) * progress),
                           .metadata = Json({{"fc", NameOf(rival.playerClass)}}).dump()});
    }
    LocalLeaderboards::Put(board, entries);
}

// What is kept of a build forgets its bought health and the plan for its skill: they shop for more gold instead.
ArenaRoundListMemento LocalLeague::BuildsOf(const Rival& rival) {
    // Multiplied before dividing, as these are integers: 15 gives 19, while 13 / 10 alone would be
    // 1.
    const int gold = ArenaEconomySO::Get().GoldPerRound * 13 / 10;
    SeededRandom random(Chance::Range(0, 100'000'000));
    ArenaRoundListMemento builds;
    for (int round = 1; round <= int(ArenaRoundListMemento::rounds); round++) {
        // Each round starts from a new hero that spends the gold of all rounds so far at once: at
        // 13 a round, the third shops for 39.
        auto hero = PlayerState::NewHero(*Game().GetArenaDeravClass(rival.playerClass));
        hero->PlayerDeravSkinSelection = rival.look;
        ArenaBot bot(*hero, random);
        bot.buysHealth = false;
        bot.Shop(gold * round, round);
        bot.TakeEnergies();
        // The record is what gets copied below, so the hero's objects have to be written into it
        // first.
        hero->WriteObjects();
        auto build = std::make_shared<ArenaPlayerStateData>();
        build->OverrideState(*hero->record);
        builds.arenaRoundMementos.emplace_back().mementos.front() = build;
    }
    return builds;
}

// For each week that is over, once.
void LocalLeague::SendPrizes(const std::string& playerId) {
    constexpr std::string_view paid = "league prizes"; // by player, the last week
    auto& file = Preferences::GetSaveFile();
    auto kept = file.Read(paid, playerId);
    auto last = kept ? std::get<std::string>(*kept) : "";
    bool isOver = ParseDate(last, "yyyy-MM-dd") + 7 * 24h <= Calendar::UtcNow();
    if (!isOver) file.Write(paid, playerId, last = ""); // the date was set back; nobody takes a prize twice
    for (auto& [week, points] : LocalLeaderboards::PastScores(board, playerId)) {
        // With the year first and padded numbers, dates compare as text in their real order; an
        // empty one comes before them all.
        if (week <= last) continue;
        // Noted before the gifts go out, so a week that was begun isn't paid again. The last week
        // written counts next time, which requires the past scores to come oldest first.
        file.Write(paid, playerId, week);
        auto send = [&, week = week](const char* type, const std::string& id, int amount) {
            GiftMessage gift{.itemId = id,
                             .rewardType = type,
                             .amount = amount,
                             .gameState = true,
                             .giftID = "league " + week + " " + id};
            LocalBackend::SendGift(playerId, Json::parse(ToSaveText(gift)));
        };
        auto& prize = ArenaTierInfoAsset::Of(points).rewards;
        if (prize.gold > 0) send("coin", "coin", int(prize.gold));
        for (auto& [resource, quantity] : prize.resources) send("resource", resource->name, int(quantity));
    }
}
