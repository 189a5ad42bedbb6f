// What the stall gives away: a Lucky Token a day, and up to three rewards a day for a video each. It goes by the
// device's clock, and each device has its own.
#pragma once

#include "engine/date.h"
#include "engine/scenes.h"
#include "gifts/giftable_item_definition.h"

class StoreManager : public Component, public Single<StoreManager> {
public:
    REFLECTED_TYPE(StoreManager)

    static constexpr int videosInADay = 3;
    static constexpr const char* adContext = "store_time_re_roll"; // by which the analytics know these videos

    TimeSpan LeftTimeToClaimFreeGachaCoin() const; // nothing or less: it is there
    bool CanClaimFreeGachaCoin() const { return LeftTimeToClaimFreeGachaCoin() <= 0s; }
    static bool HasUseForTokens(); // something in the gumball machine, or a dye, that isn't owned yet
    const GiftableItemDefinition& FreeCoin() const { return freeCoin; }
    void ClaimFreeCoin();

    TimeSpan LeftTimeVideoRewardReset() const;
    bool HasToResetRewardTime() const { return LeftTimeVideoRewardReset() <= 0s; }
    void ResetRewardVideo(); // a new day with its videos
    int TotalRewardsClaims() const;
    bool CanClaimVideoReward() const { return TotalRewardsClaims() < videosInADay; }
    const GiftableItemDefinition& NextVideoReward() const;
    void ClaimVideoReward();

protected:
    void Awake() override;

private:
    GiftableItemDefinition freeCoin;
    std::vector<GiftableItemDefinition> videoRewards; // in turn
};
