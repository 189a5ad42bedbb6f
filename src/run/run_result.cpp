/*
 * Settles a finished run in one pass: works out its worth, pays the account and fills the
 * RunResult the tally shows. Settle drives it, starting from the hero's gold. CountCurses raises
 * the coins of a climb, KeepTime compares and stores the time of a run by a seed, and PayForTheDay
 * hands out the daily reward. The order matters, because the daily payment relies on the record
 * and the flag that KeepTime leaves behind.
 */
#include "run/run_result.h"

#include "core/account.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "core/resources_manager.h"
#include "engine/numbers.h"
#include "modes/custom_run_manager.h"
#include "modes/daily_run_manager.h"
#include "perks/modifiers/modifier.h"
#include "run/tutorial_run.h"
#include "zones/tower_manager.h"

namespace {

// The share is rounded up wherever it is used: 10 gathered pieces bring 3 more.
constexpr float extraShare = 0.25f;

void CountCurses(const PlayerState& hero, RunResult& result) {
    for (auto& curse : hero.AllModifiers) {
        float gold = TowerManager::Instance()->GetModifierGoldReward(*curse);
        // A lost climb pays half, rounded for each curse on its own, so the listed amounts add up
        // to exactly what the coins gain. A curse worth 30 pays 15.
        result.curses.push_back({curse, result.won ? gold : float(Round(gold * 0.5f))});
        result.coins += result.curses.back().gold;
    }
}

// The shortest run of a seed that was won is kept.
void KeepTime(const PlayerState& hero, RunResult& result) {
    auto& account = Account();
    bool isDaily = hero.Rules().kind == RunKind::Daily;
    auto& records = isDaily ? account.DailyRunState.BestTimeWonDailyRunStatesBySeed
                            : account.CustomRunStates.CompletedRunsStatesBySeed;
    result.time = ParseTimeSpan(hero.TotalRunTime);
    result.bestTime = CustomRunManager::BestTime(*hero.record);
    result.wasWonBefore = isDaily && result.bestTime; // only won ones are kept there

    bool isFaster = !result.bestTime || result.time < *result.bestTime;
    // A first win has nothing to beat, so it is stored below without being called a record. With a
    // best of 300 seconds, a win in 280 is a record and becomes the best time shown.
    result.isRecord = result.bestTime && isFaster && result.won;
    if (result.isRecord) result.bestTime = result.time;
    if (isFaster && result.won) records[hero.GameSeed].RunData = RunResult::ForItsTime(*Game().CurrentPlayerState());
}

// The run of the day: its first win is worth something.
void PayForTheDay(const PlayerState& hero, const RunResult& result) {
    if (!result.won) return;
    auto& account = Account();
    auto& manager = *DailyRunManager::Instance();
    // KeepTime must have run before this: on a first win it fills the entry, while operator[]
    // alone would only create an empty one.
    auto& best = account.DailyRunState.BestTimeWonDailyRunStatesBySeed[hero.GameSeed].RunData;
    manager.RegisterDailyTimer(hero.GameSeed, ParseTimeSpan(best->TotalRunTime));
    // The time is registered for each win, the reward is added for the first one alone.
    if (result.wasWonBefore) return;
    for (auto& [resource, quantity] : manager.completionResourcesRewards) account.resources.Add(*resource, quantity);
    Purse::OfAccount().Earn({.gold = float(manager.completionGoldReward)});
}

} // namespace

// Copies just these fields, so whatever else a stored run should remember has to be added here.
HeroRecord RunResult::ForItsTime(const PlayerStateData& hero) {
    auto kept = std::make_shared<PlayerStateData>();
    kept->id = hero.id;
    kept->Class = hero.Class;
    kept->GameSeed = hero.GameSeed;
    kept->zoneLevel = hero.zoneLevel;
    kept->DefeatedReason = hero.DefeatedReason;
    kept->TotalRunTime = hero.TotalRunTime;
    kept->SetKind(hero.Kind());
    return kept;
}

bool RunResult::IsForNothing(const HeroState& hero) {
    auto kind = hero.Kind();
    return kind == RunKind::Challenge || (kind == RunKind::Tutorial && hero.GameSeed == SEED_TO_LEARN_AGAIN);
}

RunResult RunResult::Settle(PlayerState& hero, bool won) {
    if (IsForNothing(*hero.record)) return {.won = won, .paysNothing = true};
    RunResult result{.won = won, .coins = std::nearbyint(hero.Gold)};
    auto kind = hero.Rules().kind;
    if (kind == RunKind::Tower) CountCurses(hero, result);
    bool isBySeed = kind == RunKind::Daily || kind == RunKind::Custom;
    if (isBySeed) KeepTime(hero, result);
    if (kind == RunKind::Daily) PayForTheDay(hero, result);
    // The time has been kept by now, but nothing has been added to the account yet.
    if (isBySeed && !won && CustomRunManager::PaysOnlyWins(*hero.record)) {
        result.paysNothing = result.wasLostBefore = true;
        return result;
    }

    // A climb without curses brings home what it has found, and nothing on top.
    float share = kind == RunKind::Tower && result.curses.empty() ? 0 : extraShare;
    auto& account = Account();
    for (auto& [name, resource] : Game().resourcesManager->ResourcesMap) {
        float amount = resource->PlayerStateAmount(), extra = std::ceil(amount * share);
        if (!resource->showInTally || amount <= 0) continue;
        result.gathered.push_back({resource, amount, extra});
        // Only the extra is added here; the gathered amount itself goes over with the transfer
        // after the loop.
        account.resources.Add(*resource, extra);
    }
    account.resources.Transfer(hero.record->resources);
    // A won climb with 100 gold and a curse worth 30 has 130 coins, gets 33 on top and pays 163.
    result.extraCoins = std::ceil(result.coins * share);
    Purse::OfAccount().Earn({.gold = result.coins + result.extraCoins});
    // Or some words would pay whoever falls in the first fight, again and again. A day's road has a word, too.
    bool hasPaid = result.coins > 0 || !result.gathered.empty();
    if (isBySeed && !won && hasPaid) account.CustomRunStates.PlayedCustomRunStatesBySeed.push_back(hero.GameSeed);
    return result;
}
