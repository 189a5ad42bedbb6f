/*
 * Drives the parts of the daily run's dialog that an ordinary custom run lacks: prizes, countdown,
 * ranking buttons and the view shown while a new seed is fetched. DailyRunManager sets isOfToday
 * and calls the setup methods whenever it draws the run, while Update keeps the countdown going by
 * itself. A second, small dialog tells why no run can be opened.
 */
#include "modes/daily_run_popup.h"

#include "app/base_pop_up.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "modes/daily_run_manager.h"
#include "modes/daily_run_reward.h"
#include "services/authorization_manager.h"
#include "services/remote_config_manager.h"

REFLECTION_TYPE(DailyRunPopup, Component, rewardTemplate, rewardsContainers, rewardsMessages,
                rewardsNotYetClaimedMessage, rewardsAlreadyClaimedMessage, rewardsClaimedEarlierMessage, timeLeftLabel,
                openLeaderboardButtons, refreshingSeedView, runViews)

void DailyRunPopup::Start() {
    for (auto& button : openLeaderboardButtons)
        button->OnClick.Add(this, [] { DailyRunManager::Instance()->OpenDailyRunLeaderboardPopup(); });
}

void DailyRunPopup::Update() {
    LocalizedText left{"Popups", "daily_left", {TimeSpanText(DailyRunManager::TimeLeft(), "hh:mm:ss")}};
    LocalizedLabel::Show(*timeLeftLabel, isOfToday ? left : LocalizedText{"Popups", "daily_earlier"});
}

void DailyRunPopup::SetupRewards(bool alreadyClaimed) {
    auto& manager = *DailyRunManager::Instance();
    // Every container gets the same row. ShowAll empties it first, so a repeated call replaces the
    // prizes.
    for (auto& container : rewardsContainers)
        DailyRunReward::ShowAll(manager.completionResourcesRewards, manager.completionGoldReward, alreadyClaimed,
                                rewardTemplate, *container);
    // Three cases: not yet won, won today, or won on an earlier day. isOfToday matters only once
    // the prize is claimed.
    auto& text = !alreadyClaimed ? rewardsNotYetClaimedMessage
                 : isOfToday     ? rewardsAlreadyClaimedMessage
                                 : rewardsClaimedEarlierMessage;
    for (auto& message : rewardsMessages) LocalizedLabel::Show(*message, text);
}

void DailyRunPopup::SetAsWaitingForNewSeedView(bool waits) {
    refreshingSeedView->SetActive(waits);
    // The two views exclude each other: either the run is visible or the waiting notice.
    for (auto& view : runViews) view->SetActive(!waits);
}

namespace {

// Why there is no run today.
class DailyRunStatusPopup : public BasePopUp {
    REFLECT_TYPE(DailyRunStatusPopup, BasePopUp, serverStatusText, featureEnabledText)

protected:
    void Start() override {
        auto show = [](Label& label, const char* text, const char* word) {
            // The word is a localized text itself and fills the gap in the sentence around it.
            LocalizedLabel::Show(label, {"Popups", text, {LocalizedText("Popups", word)}});
        };
        // A seed alone isn't enough: a player who is no longer authorized reads "offline" even
        // with one loaded.
        bool isHere = DailyRunManager::Instance()->HasSeed() && AuthorizationManager::IsAuthorized();
        show(*serverStatusText, "status_server", isHere ? "status_online" : "status_offline");
        show(*featureEnabledText, "status_feature",
             RemoteConfigManager::DailyRunEnabled() ? "status_on" : "status_off");
    }

private:
    Ref<Label> serverStatusText, featureEnabledText;
};

} // namespace
