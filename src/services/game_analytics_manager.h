// What gameplay tells the analytics by itself: names the event and packs its values.
// Everything else reaches them through the event bus, see AnalyticsEventsTrackingManager.
#pragma once

#include "engine/scenes.h"

class ItemScriptable;
class PlayerStateData;

class GameAnalyticsManager : public Component, public Single<GameAnalyticsManager> {
public:
    REFLECTED_TYPE(GameAnalyticsManager)

    Task<> Setup();
    static bool Initialized();

    // "run_start", "run_restart", "run_complete", "run_end"
    static void TriggerProgressionEvent(std::string_view progressionStatus, std::string_view zone, int mapLevel);
    static void TriggerReward(std::string_view context, std::string_view reward); // "event", "perk_12"
    static void TriggerArenaProgress(bool hasWon, std::string_view playerClass, int round);
    static void TriggerArenaLevelUp(int level, std::string_view playerClass, int round, std::string_view perk);
    static void TriggerArenaBuyItem(int level, std::string_view playerClass, int round, std::string_view itemName);
    static void GameStarted(std::string_view gameType); // "run", "tower"

    // No longer counted; the places that they stand for stay marked.
    static void TriggerOptionPopupEvent(std::string_view, std::string_view) {}
    static void TriggerDecisions(std::string_view, std::string_view) {}
    static void TriggerDiscardItem(const ItemScriptable&) {}
    static void TriggerPlayerState(const PlayerStateData&, int) {}

protected:
    void Awake() override;

private:
    bool initialized = false;
};
