/*
 * Prepares a rewarded video in the background and answers requests for rewards. Start launches
 * LoadVideo where videos are supported, and its success sets the flag behind
 * IsVideoRewardAvailable. ShowRewardedAd doesn't consult that flag.
 */
#include "services/game_ads_manager.h"

#include "core/game_events.h"
#include "core/game_manager.h"
#include "platform/platform.h"
#include "services/service_settings.h"

REFLECTION_TYPE(GameAdsManager, Component)

void GameAdsManager::Awake() {
    if (!ClaimInstance(this)) GetObject().Destroy();
}

void GameAdsManager::Start() {
    if (Platform::Get().rewardedVideos->IsSupported()) StartTask(LoadVideo());
}

Task<> GameAdsManager::LoadVideo() {
    auto& videos = *Platform::Get().rewardedVideos;
    try {
        co_await videos.Initialize(ServiceSettings::Get().adsGameId);
    } catch (const ServiceError&) {
        // A failed initialization isn't tried again, so the flag stays false.
        co_return;
    }
    while (true) {
        try {
            co_await videos.Load(ServiceSettings::Get().rewardedVideoPlacementId);
            rewardedVideoLoaded = true;
            co_return;
        } catch (const ServiceError&) {
            // perhaps there will be one later
        }
        // Stands after the catch block because C++ doesn't allow co_await inside a handler.
        co_await Seconds(90);
    }
}

bool GameAdsManager::IsVideoRewardAvailable() { return Instance() && Instance()->rewardedVideoLoaded; }

void GameAdsManager::ShowRewardedAd(const std::function<void(bool)>& onRewardsResult, std::string_view context) {
    // The callback comes before the event and doesn't depend on a GameManager being there.
    if (onRewardsResult) onRewardsResult(true);
    if (auto* game = GameManager::Instance())
        game->persistentEventSystem.Dispatch(OnRewardedAdWatchedEvent{.Context = std::string(context), .Result = true});
}
