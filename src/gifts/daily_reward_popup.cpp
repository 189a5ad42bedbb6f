/*
 * Shows the row of daily gifts and lets the player collect the one that is due. Start launches
 * CheckPopupState, which waits for the clock, fills the rafts, counts down and only then shows the
 * collect button. That button runs Collect, which claims through DailyRewardManager and plays the
 * effects. The dialog stores no progress of its own: the index comes from the manager each time.
 */
#include "gifts/daily_reward_popup.h"

#include "app/localize_smart_text.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "core/account.h"
#include "core/resources_manager.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "gifts/daily_reward_manager.h"
#include "gifts/gift_popup.h"
#include "gifts/gift_view.h"
#include "services/analytics_manager.h"
#include "services/crash_report_context.h"
#include "services/time_utils.h"

REFLECTION_TYPE(DailyRewardSlotUI, Component, reward, picture, claimedGO, highlight, todayTxt, amountText,
                ribbonTitleTxt, day7DescriptionTxt, dayTxt)
REFLECTION_TYPE(DailyRewardPopup, BasePopUp, dailyRewards, collectButton, closeButton, normalView, normalMessage,
                errorMessage, noConnectionView, loadingImage, timeContainer, timeTxt)

// ---- A raft

void DailyRewardSlotUI::Bind(const DailyReward& dailyReward, int day, int today) {
    reward->Setup(dailyReward.gift);
    // today is the index of the next gift to claim. With today = 2, rafts 0 and 1 are claimed, 2
    // is lit and the rest wait; once all are claimed it equals the number of rewards and no raft
    // is lit.
    bool isClaimed = day < today;
    claimedGO->SetActive(isClaimed);
    if (isClaimed) {
        amountText->GetObject().SetActive(false);
        picture->alpha = 0.7f;
    }
    for (auto& sign : {highlight, todayTxt}) sign->SetActive(day == today);
    dayTxt->GetObject().SetActive(day != today);
    dayTxt->Setup(day + 1);
    if (ribbonTitleTxt) LocalizedLabel::Show(*ribbonTitleTxt, dailyReward.title);
    if (day7DescriptionTxt) LocalizedLabel::Show(*day7DescriptionTxt, dailyReward.description);
}

void DailyRewardSlotUI::CallToday() {
    LocalizedLabel::Show(todayTxt->Find("Text")->Need<Label>(), {"Popups", "daily_today"});
}

void DailyRewardSlotUI::SetClaimedState() {
    claimedGO->SetActive(true);
    Tween::Scale(claimedGO, 1, 0.2f).From(0).Ease(Ease::OutElastic);
    amountText->GetObject().SetActive(false);
}

// ---- The dialog

void DailyRewardPopup::Start() {
    // Hidden until CheckPopupState finds a gift due, so that Collect can't be started earlier.
    collectButton->GetObject().SetActive(false);
    collectButton->OnClick.Add(this, [this] { StartTask(Collect()); });
    StartTask(CheckPopupState());
}

Task<> DailyRewardPopup::CheckPopupState() {
    auto& clock = *Game().timeUtils;
    if (!clock.IsSynced()) {
        // The request runs beside this task, which waits a fixed four seconds and then looks at
        // the clock once. An answer that comes later doesn't bring the normal view back.
        StartTask(clock.UpdateTimeServerAsync());
        co_await Seconds(4);
    }
    loadingImage->SetActive(false);
    if (!clock.IsSynced()) {
        noConnectionView->SetActive(true);
        co_return;
    }
    normalView->SetActive(true);
    auto& manager = *DailyRewardManager::Instance();
    // Each raft needs a reward, for at() throws when the list is shorter. The lookup of today's
    // raft below needs the reverse too: a raft for each reward.
    for (size_t day = 0; day < dailyRewards.size(); day++)
        dailyRewards[day]->Bind(manager.Rewards().at(day), int(day), manager.RewardIndexToClaim());

    // The time left is asked anew in each round instead of being counted down here, so the text
    // follows the clock of the manager.
    while (manager.LeftTime() > 0s) {
        timeContainer->SetActive(true);
        timeTxt->UpdateText(TimeSpanText(manager.LeftTime(), "hh:mm:ss"));
        co_await Seconds(1);
    }
    timeContainer->SetActive(false);
    // Checked after the countdown, which therefore also runs for a day after the last gift. With
    // none left, the collect button stays hidden.
    if (!manager.HasMoreRewards()) co_return;
    dailyRewards[size_t(manager.RewardIndexToClaim())]->CallToday();
    co_await Seconds(1);
    collectButton->GetObject().SetActive(true);
}

Task<> DailyRewardPopup::Collect() {
    auto& manager = *DailyRewardManager::Instance();
    // Kept from before the claim: MarkIndexAsClaimed moves the index on, but the raft and the gift
    // used below are those of the old one.
    int day = manager.RewardIndexToClaim();
    Game().persistentEventSystem.Dispatch(OnDailyRewardClaimedEvent{{}, day});
    AnalyticsManager::SendCustomData("daily_reward_claim_started", {{"claimIndex", day}});
    // Locked before the first wait, so a second press can't start another claim and the close
    // button can't end the dialog halfway.
    for (auto* button : {collectButton.Get(), closeButton.Get()}) button->SetInteractable(false);
    Tween::Scale(collectButton, 0, 0.2f).Ease(Ease::InOutBack);

    co_await manager.UpdateServerTime(); // the device may have slept since: the next gift is due 24 hours from now
    auto result = manager.MarkIndexAsClaimed();
    // Only the close button comes back after a failure. The collect button has been shrunk away,
    // and the index is unchanged, so the gift can still be claimed later.
    if (result != ClaimRewardResult::CLAIMED) {
        normalMessage->SetActive(false);
        errorMessage->SetActive(true);
        closeButton->SetInteractable(true);
        auto error = "Failed to claim daily reward. " + std::string(NameOf(result));
        CrashReportContext::LogException(error);
        Log::Error(error);
        co_return;
    }
    auto& slot = *dailyRewards.at(size_t(day));
    slot.SetClaimedState();
    // The claim has already asked for the gift dialog, so the particles start from its icon, or
    // from the raft if that dialog isn't there.
    PlayResourceParticles(manager.Rewards().at(size_t(day)).gift, GiftPopup::SourceOr(*slot.GetObject().GetRect()));
    co_await Seconds(1.2f);
    Close();
}

void DailyRewardPopup::PlayResourceParticles(const GiftableItemDefinition& gift, const RectTransform& origin) {
    auto& city = CityManager::Instance()->UI();
    // Kinds other than these two have nothing that flies. The gift itself was handed over during
    // the claim.
    if (gift.rewardType == "coin") city.FlyToGold(origin, float(gift.amount));
    if (gift.rewardType == "resource")
        city.ActivateResourceViewWithFX(*ResourcesManager::Instance()->GetResources(gift.itemId), origin,
                                        float(gift.amount));
}
