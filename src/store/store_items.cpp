// The cards on the counter of the stall: what is free there, or how long until it is again.
#include "app/popup_manager.h"
#include "city/notification_icons.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "gifts/gift_view.h"
#include "services/game_ads_manager.h"
#include "store/store_manager.h"
#include "store/store_ui.h"

namespace {

// The common frame of a card. A subclass says what the reward is, whether it can be claimed and
// how long it takes otherwise; Update asks again each frame, so the card follows the clock and the
// claims without listening to events.
class BaseStoreItem : public Component {
    REFLECT(BaseStoreItem, Component, reward, purchaseButton, normalView, cooldownView, countLabel)

protected:
    static StoreManager& Store() { return *StoreManager::Instance(); }
    void Log(const char* activity) const { GetObject().GetInParents<StoreUI>()->Log(activity); }

    virtual const GiftableItemDefinition& Reward() const = 0;
    virtual bool CanClaim() const = 0;
    virtual bool IsReady() const { return true; } // to be fetched right now
    virtual TimeSpan LeftTime() const = 0;
    virtual void OnStoreItemClickedHandler() = 0;

    void Start() override { purchaseButton->OnClick.Add(this, &BaseStoreItem::OnStoreItemClickedHandler); }
    // A subclass with an Update of its own must call this one, or its views and button stay as
    // they were.
    void Update() override {
        reward->Setup(Reward());
        bool canClaim = CanClaim();
        // Being claimable picks the view, being ready only affects the button. With 1 of 3 videos
        // seen and none available to show, the card keeps its normal view with a button that can't
        // be pressed, and no countdown.
        purchaseButton->SetInteractable(canClaim && IsReady());
        normalView->SetActive(canClaim);
        cooldownView->SetActive(!canClaim);
        if (!canClaim) countLabel->text = TimeSpanText(LeftTime(), "hh:mm:ss");
    }

private:
    Ref<GiftView> reward;
    Ref<Button> purchaseButton;
    Ref<Object> normalView, cooldownView;
    Ref<Label> countLabel;
};

class ClaimFreeCoinStoreItem : public BaseStoreItem {
    REFLECT_TYPE(ClaimFreeCoinStoreItem, BaseStoreItem, infoButton)

    Ref<Button> infoButton;

    void Start() override {
        // The purchase button is connected in the base, so leaving out this call would make it do
        // nothing.
        BaseStoreItem::Start();
        infoButton->OnClick.Add(this, [] { PopupManager::Instance()->OpenPopup("StoreItemInfoPopup"); });
    }
    const GiftableItemDefinition& Reward() const override { return Store().FreeCoin(); }
    bool CanClaim() const override { return Store().CanClaimFreeGachaCoin(); }
    TimeSpan LeftTime() const override { return Store().LeftTimeToClaimFreeGachaCoin(); }
    void OnStoreItemClickedHandler() override {
        // The button reflects the last Update, and ClaimFreeCoin doesn't check the time itself, so
        // it is asked again at the moment of the click.
        if (!CanClaim()) return;
        Store().ClaimFreeCoin();
        Log("Claimed Free Coin");
    }
};

class VideoRewardStoreItem : public BaseStoreItem {
    REFLECT_TYPE(VideoRewardStoreItem, BaseStoreItem, priceLabel)

    Ref<Label> priceLabel; // how many of today's have been seen

    const GiftableItemDefinition& Reward() const override { return Store().NextVideoReward(); }
    bool CanClaim() const override { return Store().CanClaimVideoReward(); }
    bool IsReady() const override { return GameAdsManager::IsVideoRewardAvailable(); }
    TimeSpan LeftTime() const override { return Store().LeftTimeVideoRewardReset(); }
    void OnStoreItemClickedHandler() override {
        // The answer comes when the video ends, and the card may be gone by then. The claim goes
        // through the store and needs no card; only the log entry does, which is why self is
        // tested just for that.
        GameAdsManager::ShowRewardedAd(
            [self = Ref<VideoRewardStoreItem>(this)](bool watched) {
                // Asked anew because the count may have changed while the video ran: at 3 of 3
                // nothing more is given.
                if (!watched || !Store().CanClaimVideoReward()) return;
                Store().ClaimVideoReward();
                if (self) self->Log("Watched Video Reward");
            },
            StoreManager::adContext);
    }
    void Update() override {
        // Done before the base draws, so a new day shows in the same frame: 3/3 becomes 0/3. The
        // count is tested first because with no day begun there is no stored moment, the time left
        // is zero, and the reset would be written every frame.
        if (Store().TotalRewardsClaims() > 0 && Store().HasToResetRewardTime()) Store().ResetRewardVideo();
        BaseStoreItem::Update();
        priceLabel->text =
            std::to_string(Store().TotalRewardsClaims()) + "/" + std::to_string(StoreManager::videosInADay);
    }
};

// The token of the day is there, and there is something to be had for it.
class NotificationIconStore : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconStore, NotificationIconBase)

    bool NotificationIconActive() const override {
        return StoreManager::Instance()->CanClaimFreeGachaCoin() && StoreManager::HasUseForTokens();
    }
};

} // namespace
