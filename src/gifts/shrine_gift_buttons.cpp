// The buttons at the Basin that lead to the daily gifts, and to those that somebody has sent.
#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "city/notification_icons.h"
#include "city/shrine_panel_button.h"
#include "city/shrine_ui.h"
#include "core/game_manager.h"
#include "engine/input.h"
#include "engine/json.h"
#include "engine/ui/label.h"
#include "gifts/daily_reward_manager.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "gifts/gifts_messages_manager.h"
#include "services/analytics_manager.h"
#include "services/network_manager.h"
#include "tutorials/tutorial_manager.h"

namespace {

// Offers the daily reward and opens its popup unasked when a reward is ready. hasBeenDisplayed is
// kept in the manager, not in the button, so that both ways of opening the popup, by the player
// and by the timer, see the same flag.
class DailyRewardButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(DailyRewardButtonUI, BaseShrinePanelButtonUI)

    static DailyRewardManager& Daily() { return *DailyRewardManager::Instance(); }
    bool ShouldShowNotificationIcon() const override { return Daily().HasPendingReward(); }
    bool IsOffered() const override { return Daily().HasMoreRewards(); }

    // The clock is only watched while rewards remain. Once they are used up, each start of the
    // button ends in GiveSorcerer instead, which therefore has to cope with being called again and
    // again.
    void Start() override {
        BaseShrinePanelButtonUI::Start();
        if (Daily().HasMoreRewards()) StartTask(Watch());
        else GiveSorcerer();
    }

    // The next one may come due before the player's eyes, or while the device sleeps.
    Task<> Watch() {
        // Started without waiting for it, as it may hang for long until the panel is quiet, and
        // the loop below should tick meanwhile.
        StartTask(TryShowDailyReward());
        for (;;) {
            co_await UnscaledSeconds(1);
            // The local checks come first, so the server is asked only when a reward remains, none
            // is pending yet and the countdown has run out.
            if (Daily().HasMoreRewards() && !Daily().HasPendingReward() && Daily().LeftTime() <= 0s)
                co_await TryShowDailyReward();
        }
    }

    void OpenPopup() override {
        // Set before the popup opens: a TryShowDailyReward that still waits for a quiet moment
        // reads it afterwards and gives up, so the popup doesn't come twice.
        Daily().hasBeenDisplayed = true;
        BaseShrinePanelButtonUI::OpenPopup();
    }

    Task<> TryShowDailyReward() {
        // Whether a reward is due is decided only after the server's time is known; without it the
        // attempt ends in an exception.
        bool knowsTime = co_await Daily().UpdateServerTime();
        if (!knowsTime)
            throw std::runtime_error(std::string("TryShowDailyReward. Time Server Not Synced, Internet Connection: ") +
                                     (NetworkManager::HasInternetConnection() ? "True" : "False"));
        bool isReady = Daily().ShouldClaimDailyReward() == ShouldClaimResult::READY_TO_CLAIM;
        // The icon is refreshed before the early return, so it is also right when no popup
        // follows.
        UpdateNotificationIcon();
        if (!isReady || Daily().hasBeenDisplayed) co_return;
        co_await Seconds(1);
        auto& panel = Panel().FeaturePanel();
        // Waits until nothing else has the player's attention: the panel is in front, no popup or
        // tutorial is open and no finger is on the screen.
        co_await Until([&] {
            return IsActive() && panel.Focused() && !PopupManager::Instance()->ArePopupsOpen() &&
                   !TutorialManager::TutorialActive() && Input::Touches().empty();
        });
        if (Daily().hasBeenDisplayed) co_return; // the player was faster
        // This goes to the manager directly and not through OpenPopup above, so the flag has to be
        // set here as well.
        PopupManager::Instance()->OpenPopup(popupToOpen);
        Panel().Log("Auto Opened Daily Reward");
        Daily().hasBeenDisplayed = true;
    }

    // For whoever has collected all gifts and didn't get him.
    static void GiveSorcerer() {
        GiftableItemDefinition sorcerer{"character", "sorcerer"};
        // Without this check he would be given anew at each start of the button.
        if (GiftManager::IsOwned(sorcerer)) return;
        GiftPopup::Show({GiftManager::Gift(sorcerer)});
        AnalyticsManager::SendCustomData("daily_sorcerer_claim_after", Json::object());
    }
};

// Stands there only while something waits.
class GiftButtonController : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(GiftButtonController, BaseShrinePanelButtonUI, counterText)

    Ref<Label> counterText;

    static GiftsMessagesManager& Messages() { return *GiftsMessagesManager::Instance(); }
    bool ShouldShowNotificationIcon() const override { return true; }
    bool IsOffered() const override { return Messages().HasMessageGifts(); }

    void Start() override {
        BaseShrinePanelButtonUI::Start();
        // The event reports only later changes; the call after it shows what has been waiting
        // since before.
        Messages().OnGiftsChanged.Add(this, &GiftButtonController::ShowCount);
        ShowCount();
    }
    void ShowCount() {
        Refresh();
        counterText->text = std::to_string(Messages().GetMessageGiftCount());
    }

    void OpenPopup() override {
        // All waiting gifts are claimed in one go and shown in a single popup.
        GiftPopup::Show(Messages().ClaimGifts());
        Panel().Log(activityName); // "Claimed Gift"
    }
};

class NotificationIconGifts : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconGifts, NotificationIconBase)

    bool NotificationIconActive() const override { return GiftsMessagesManager::Instance()->HasMessageGifts(); }
};

} // namespace
