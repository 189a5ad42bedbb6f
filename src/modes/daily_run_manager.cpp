#include "modes/daily_run_manager.h"

#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "platform/platform.h"

REFLECTION_TYPE(DailyRunManager, Component, completionResourcesRewards, completionGoldReward)

void DailyRunManager::RegisterDailyTimer(const std::string& seed, TimeSpan bestTime) {
    if (seed != Game().features.dailySeed) return; // another day has begun meanwhile
    StartTask(Submit(std::chrono::duration<double, std::milli>(bestTime).count()));
}

Task<> DailyRunManager::Submit(double milliseconds) {
    try {
        co_await Platform::Get().leaderboards->AddScore("daily_run_leaderboard", milliseconds);
        Game().saveManager->SaveGameState();
    } catch (const ServiceError& error) {
        if (error.Failure() != ServiceFailure::NoConnection) Log::Error(error.what());
    }
}
