// The daily rewards: seven gifts in a row, one for each day on which the player looks in. Missed days cost nothing. The
// days are counted by TimeUtils.
#pragma once

#include "app/local_notification_manager.h"
#include "engine/date.h"
#include "gifts/giftable_item_definition.h"

struct DailyReward {
    GiftableItemDefinition gift;
    LocalizedText title, description; // of one that is told about

    REFLECTED(DailyReward)
};

class DailyRewardsDefinition : public Definition {
public:
    REFLECTED_TYPE(DailyRewardsDefinition)

    std::vector<DailyReward> rewards; // by day
    Shared<NotificationDefinition> notification;
};

enum class ShouldClaimResult { CLAIM_TIME_NOT_REACHED, READY_TO_CLAIM, TIME_NOT_SYNCED };
REFLECT_ENUM(ShouldClaimResult, CLAIM_TIME_NOT_REACHED, READY_TO_CLAIM, TIME_NOT_SYNCED)
enum class ClaimRewardResult { NO_MORE_REWARDS, TIME_NOT_SYNCED, CLAIMED };
REFLECT_ENUM(ClaimRewardResult, NO_MORE_REWARDS, TIME_NOT_SYNCED, CLAIMED)

class DailyRewardManager : public Component, public Single<DailyRewardManager> {
public:
    REFLECTED_TYPE(DailyRewardManager)

    bool hasBeenDisplayed = false; // since the game was started: they are opened to the player once

    const std::vector<DailyReward>& Rewards() const { return definition->rewards; }
    int RewardIndexToClaim() const; // as many as there are: none is left
    bool HasMoreRewards() const { return RewardIndexToClaim() < int(Rewards().size()); }
    TimeSpan LeftTime() const; // until the next one; nothing or less: it is there

    bool HasPendingReward() const { return hasPendingReward; } // as ShouldClaimDailyReward has found it

    void ChooseDefinition();       // with every account
    Task<bool> UpdateServerTime(); // whether a server could say what time it is
    ShouldClaimResult ShouldClaimDailyReward();
    ClaimRewardResult MarkIndexAsClaimed(); // gives it, and shows it

protected:
    void Awake() override;

private:
    static Date LastClaimTime();
    void RescheduleLocalNotification(TimeSpan delay) const;
    void OnFocusChanged(bool focused);

    Shared<DailyRewardsDefinition> dailyRewardsDefinition, dailyRewardsDefinitionSorcererUnlocked;
    Shared<DailyRewardsDefinition> definition; // the one of these that counts
    bool hasPendingReward = false;
};
