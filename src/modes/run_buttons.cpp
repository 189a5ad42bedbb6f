// The buttons at the Basin that lead to the run of the day and to runs from seeds.
#include "city/shrine_panel_button.h"
#include "city/shrine_ui.h"
#include "engine/motion/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "modes/daily_run_manager.h"

namespace {

// Stays clickable while the feature is locked: a tap then shows how to unlock it in place of the
// popup.
class DailyRunButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(DailyRunButtonUI, BaseShrinePanelButtonUI, lock, unlockTextLabel)

    bool ShouldShowNotificationIcon() const override { return DailyRunManager::Instance()->IsWaiting(); }
    void Update() override { lock->SetActive(!DailyRunManager::Instance()->IsFeatureUnlocked()); }

    void OnOpenPopupButtonClickedHandler() override {
        if (DailyRunManager::Instance()->IsFeatureUnlocked())
            return BaseShrinePanelButtonUI::OnOpenPopupButtonClickedHandler();
        ShowHowToUnlock();
    }
    void OpenPopup() override {
        auto& run = *DailyRunManager::Instance();
        // Only the log entry depends on the answer; Open is called either way.
        if (run.CanPlayDailyRun()) Panel().Log("Opened Daily Run Popup");
        else Panel().Log("Could not open Daily Run Popup - Feature not enabled");
        run.Open();
    }

    void ShowHowToUnlock() {
        auto* bubble = unlockTextLabel->GetObject().Parent();
        // Stops the bubble of an earlier tap, so that each tap starts it afresh from its first
        // place.
        Tween::KillAll(bubble);
        bubble->SetActive(true);
        Tween::MoveLocalY(bubble, 100, 2.5f).From(-50);
        // Waits 1 second and fades for 1.5, so the bubble is gone just as its rise of 2.5 seconds
        // ends.
        Tween::Fade(bubble->Get<CanvasGroup>(), 0, 1.5f).From(1).Delay(1);
    }

    Ref<Object> lock;
    Ref<Label> unlockTextLabel;
};

class SeedButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(SeedButtonUI, BaseShrinePanelButtonUI)

    bool ShouldShowNotificationIcon() const override { return false; }
    // Depends on the unlocking of the daily run, not on one of its own.
    bool IsOffered() const override { return DailyRunManager::Instance()->IsFeatureUnlocked(); }
};

} // namespace
