/*
 * Lets the hero improve one card on the anvil or take gold instead. Confirming and skipping raise
 * their own event and then finish the option as done, while cancelling finishes it as not done.
 * Popups that are owed form a chain: each confirm or skip lowers the count kept with the run,
 * saves and opens the next. Cancelling raises neither event, so the chain stops and the count
 * stays as it was.
 */
#include "events/upgrade_popup.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/purse.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/anvil.h"
#include "items/item_scriptable.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(UpgradePopup, OptionPopup, anvil, confirmUpgradeButton, skipButton, cancelButton, coinLabel,
                skipGoldCount)

void UpgradePopup::OpenForOwed(const std::string& popupName, int count) {
    auto* popups = PopupManager::Instance();
    if (count > 0 && popups) popups->OpenPopup<UpgradePopup>(popupName)->SetupOwed(popupName, count);
}

void UpgradePopup::SetupOwed(const std::string& popupName, int count) {
    // With 3 owed, the popups open with counts of 3, 2 and 1, and the call with 0 opens nothing.
    // The next one opens while this one is still up, since the events are raised before Finish.
    auto next = [=] {
        Hero().PendingPerkSmithsHammerUpgradePopupCount--;
        Game().SavePlayerState();
        OpenForOwed(popupName, count - 1);
    };
    OnConfirmedButtonClicked.Add(this, next);
    OnSkipButtonClicked.Add(this, next);
}

void UpgradePopup::Start() {
    OptionPopup::Start();
    anvil->OnChanged.Add(this, &UpgradePopup::OnSelectionChanged);
    anvil->Show(Hero());
    confirmUpgradeButton->OnClick.Add(this, &UpgradePopup::OnConfirmButton);
    skipButton->OnClick.Add(this, &UpgradePopup::OnSkipButton);
    if (cancelButton) cancelButton->OnClick.Add(this, &UpgradePopup::CancelButton);
    coinLabel->text = "+" + std::to_string(skipGoldCount);
}

void UpgradePopup::OnSelectionChanged() { LockWith(*confirmUpgradeButton, anvil->WhyNot()); }

void UpgradePopup::OnConfirmButton() {
    // While the popup is closing, Upgrade isn't called at all, so a quick second click can't
    // improve another card.
    auto better = IsClosing() ? nullptr : anvil->Upgrade();
    if (!better) return;
    GameAnalyticsManager::TriggerDecisions("UpgradePopup", "upgrade_" + std::to_string(better->ItemID));
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    OnConfirmedButtonClicked.Raise();
    Finish(true);
}

void UpgradePopup::OnSkipButton() {
    // Keeps a second click from paying the gold twice.
    if (IsClosing()) return;
    GameAnalyticsManager::TriggerDecisions("UpgradePopup", "skip");
    Purse::OfRun().Earn({float(skipGoldCount)});
    AudioSystem::TriggerEvent("OnCoinReached");
    OnSkipButtonClicked.Raise();
    Finish(true);
}

void UpgradePopup::CancelButton() {
    GameAnalyticsManager::TriggerDecisions("UpgradePopup", "close");
    Finish(false);
}

// A tile is only used up when this was opened there.
void UpgradePopup::Finish(bool done) {
    Close();
    if (mapTile) EndOption(done);
    Game().SavePlayerState();
}
