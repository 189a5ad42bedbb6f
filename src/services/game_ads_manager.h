// Rewarded videos. Every request is granted at once; that a video is ready only decides
// whether the store shows its offer.
#pragma once

#include "engine/scenes.h"

class GameAdsManager : public Component, public Single<GameAdsManager> {
public:
    REFLECTED_TYPE(GameAdsManager)

    // context: who asks, for the analytics: "resurrect", "tally_extra_rewards" ...
    static void ShowRewardedAd(const std::function<void(bool)>& onRewardsResult, std::string_view context);
    static bool IsVideoRewardAvailable();

protected:
    void Awake() override;
    void Start() override;

private:
    Task<> LoadVideo();

    bool rewardedVideoLoaded = false;
};
