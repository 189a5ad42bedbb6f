/*
 * Hands out the daily gifts in order and tells when the next one is due. The index of the next
 * gift and the time of the last claim live in the account, while this object keeps the chosen
 * definition and a flag for a gift that was found ready. Both asking for a gift and claiming it
 * need a synced clock, so UpdateServerTime comes before them.
 */
#include "gifts/daily_reward_manager.h"

#include "core/account.h"
#include "core/save_manager.h"
#include "engine/input.h"
#include "engine/json.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "services/analytics_manager.h"
#include "services/time_utils.h"

REFLECTION(DailyReward, void, gift, title, description)
REFLECTION_TYPE(DailyRewardsDefinition, Definition, rewards, notification)
REFLECTION_TYPE(DailyRewardManager, Component, dailyRewardsDefinition, dailyRewardsDefinitionSorcererUnlocked)

void DailyRewardManager::Awake() {
    if (!ClaimInstance(this)) return;
    // A first choice, so that Rewards() has something to dereference until ChooseDefinition runs.
    definition = dailyRewardsDefinition;
    Application::OnFocus.Add(this, &DailyRewardManager::OnFocusChanged);
}

// Only when the game starts: who has just won the sorcerer sees what he has got.
void DailyRewardManager::ChooseDefinition() {
    definition = Account().sorcererUnlocked ? dailyRewardsDefinitionSorcererUnlocked : dailyRewardsDefinition;
}

int DailyRewardManager::RewardIndexToClaim() const { return std::max(0, Account().dailyRewardIndexToClaim); }
Date DailyRewardManager::LastClaimTime() { return ParseDate(Account().lastDailyRewardClaimTime); }
// Claimed at 10:00, it gives 1h at 09:00 the next day and -1h at 11:00.
TimeSpan DailyRewardManager::LeftTime() const { return LastClaimTime() + 24h - Game().timeUtils->FakeUtcNowServer(); }

Task<bool> DailyRewardManager::UpdateServerTime() {
    auto time = Game().timeUtils;
    co_await time->UpdateTimeServerAsync();
    auto now = time->UtcNowServer();
    // An empty date means no answer. Going on would make a stored claim time look as if it lay
    // ahead, and overwrite it.
    if (now == Date()) co_return false;
    if (LastClaimTime() > now) { // by a clock that was ahead: the next one is due in a day, not in a year
        Account().lastDailyRewardClaimTime = DateText(now);
        Game().saveManager->SaveGameState();
    }
    co_return true;
}

ShouldClaimResult DailyRewardManager::ShouldClaimDailyReward() {
    auto& time = *Game().timeUtils;
    if (!time.IsSynced() || time.UtcNowServer() == Date()) return ShouldClaimResult::TIME_NOT_SYNCED;
    if (time.UtcNowServer() - LastClaimTime() < 24h) return ShouldClaimResult::CLAIM_TIME_NOT_REACHED;
    // Stays set until a claim clears it; OnFocusChanged reads it when the player leaves.
    hasPendingReward = true;
    return ShouldClaimResult::READY_TO_CLAIM;
}

ClaimRewardResult DailyRewardManager::MarkIndexAsClaimed() {
    if (!HasMoreRewards()) return ClaimRewardResult::NO_MORE_REWARDS;
    auto& time = *Game().timeUtils;
    if (!time.IsSynced()) return ClaimRewardResult::TIME_NOT_SYNCED;
    hasPendingReward = false;
    // Read before the account moves on, as the gift is looked up by the old index. With seven
    // rewards and index 6, the account then holds 7, HasMoreRewards turns false and no further
    // reminder is planned.
    int index = RewardIndexToClaim();
    Account().dailyRewardIndexToClaim = index + 1;
    // The game may have been open for days since it asked the server.
    Account().lastDailyRewardClaimTime = DateText(std::max(time.UtcNowServer(), time.FakeUtcNowServer()));
    // Gift returns the reference it was given, here an element of the definition's list, so it is
    // still valid for the analytics below.
    auto& gift = GiftManager::Gift(Rewards()[size_t(index)].gift);
    GiftPopup::Show({gift});

    if (HasMoreRewards()) RescheduleLocalNotification(24h);
    AnalyticsManager::SendCustomData(
        "daily_reward_claimed",
        {{"claimIndex", index}, {"rewardType", gift.rewardType}, {"itemId", gift.itemId}, {"amount", gift.amount}});
    return ClaimRewardResult::CLAIMED;
}

void DailyRewardManager::RescheduleLocalNotification(TimeSpan delay) const {
    // The earlier reminder is cancelled first, so a new delay replaces it.
    definition->notification->Cancel();
    definition->notification->Send(TotalSeconds(delay));
}

void DailyRewardManager::OnFocusChanged(bool focused) {
    if (!focused && hasPendingReward) RescheduleLocalNotification(30min);
}
