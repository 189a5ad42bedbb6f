/*
 * Packs gameplay values into a JSON object under an event name and passes both to
 * AnalyticsManager::SendCustomData. The sending methods are static and check neither the instance
 * nor the initialized flag, which is there for callers to ask about.
 */
#include "services/game_analytics_manager.h"

#include "engine/json.h"
#include "services/analytics_manager.h"

// Storage for a static member of another class: whatever uses this event of AnalyticsManager has
// to link this file.
Event<std::string_view, const Json&> AnalyticsManager::OnCustomData;

REFLECTION_TYPE(GameAnalyticsManager, Component)

void GameAnalyticsManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

// Nothing is awaited; co_return makes this a coroutine, so it can be awaited like other set-ups.
Task<> GameAnalyticsManager::Setup() {
    initialized = true;
    co_return;
}

bool GameAnalyticsManager::Initialized() { return Instance() && Instance()->initialized; }

void GameAnalyticsManager::TriggerProgressionEvent(std::string_view progressionStatus, std::string_view zone,
                                                   int mapLevel) {
    // The status travels as a value, so "run_start" and "run_end" share one event name.
    AnalyticsManager::SendCustomData("progression",
                                     {{"type", progressionStatus}, {"zone", zone}, {"mapLevel", mapLevel}});
}

void GameAnalyticsManager::TriggerReward(std::string_view context, std::string_view reward) {
    AnalyticsManager::SendCustomData("trigger_reward", {{"context", context}, {"reward", reward}});
}

void GameAnalyticsManager::TriggerArenaProgress(bool hasWon, std::string_view playerClass, int round) {
    // Here the outcome picks the event name instead.
    AnalyticsManager::SendCustomData(hasWon ? "arena_win" : "arena_lose",
                                     {{"player_class", playerClass}, {"arena_round", round}});
}

void GameAnalyticsManager::TriggerArenaLevelUp(int level, std::string_view playerClass, int round,
                                               std::string_view perk) {
    AnalyticsManager::SendCustomData(
        "arena_perk", {{"player_class", playerClass}, {"arena_round", round}, {"level", level}, {"perk", perk}});
}

void GameAnalyticsManager::TriggerArenaBuyItem(int level, std::string_view playerClass, int round,
                                               std::string_view itemName) {
    AnalyticsManager::SendCustomData(
        "arena_item_obtained",
        {{"player_class", playerClass}, {"arena_round", round}, {"level", level}, {"itemName", itemName}});
}

void GameAnalyticsManager::GameStarted(std::string_view gameType) {
    // Json::object makes the single pair an object, whatever the nested braces might be taken for.
    AnalyticsManager::SendCustomData("game_started", Json::object({{"type", gameType}}));
}
