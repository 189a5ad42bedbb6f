/*
 * The base class handles the click, the visibility and the dot of a button, while the subclasses
 * decide whether it is offered, when the dot shows and what opens. Start connects the click and
 * the changes of the account, refreshes once and then starts a loop that renews the dot at
 * intervals. Buttons have to sit below a ShrineUI, which takes their log entries.
 */
#include "city/shrine_panel_button.h"

#include "app/popup_manager.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/notification_icons.h"
#include "city/shrine.h"
#include "city/shrine_ui.h"
#include "city/stylist_ui.h"
#include "core/account.h"
#include "engine/ui/button.h"
#include "services/updater_manager.h"
#include "tutorials/tutorial_flows.h"

REFLECTION(BaseShrinePanelButtonUI, Component, popupToOpen, activityName, notificationIcon)

void BaseShrinePanelButtonUI::Start() {
    Need<Button>().OnClick.Add(this, [this] { OnOpenPopupButtonClickedHandler(); });
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &BaseShrinePanelButtonUI::Refresh);
    Refresh();
    StartTask(KeepDotUpToDate());
}

// Renews only the dot, not the visibility. Some answers change without an event that the button
// listens to, such as whether an update is available.
Task<> BaseShrinePanelButtonUI::KeepDotUpToDate() {
    for (;;) {
        co_await UnscaledSeconds(NotificationIconBase::refreshInterval);
        UpdateNotificationIcon();
    }
}

void BaseShrinePanelButtonUI::Refresh() {
    // isHidden outweighs the offer, so a change of the account does not bring back a button that
    // was hidden for this visit. Nothing here resets the flag.
    GetObject().SetActive(IsOffered() && !isHidden);
    UpdateNotificationIcon();
}

void BaseShrinePanelButtonUI::HideForThisVisit() {
    isHidden = true;
    GetObject().SetActive(false);
}

// Asked even while the button is hidden, so an override must be able to answer when its feature is
// not offered.
void BaseShrinePanelButtonUI::UpdateNotificationIcon() { notificationIcon->SetActive(ShouldShowNotificationIcon()); }

void BaseShrinePanelButtonUI::OnOpenPopupButtonClickedHandler() { OpenPopup(); }

void BaseShrinePanelButtonUI::OpenPopup() {
    PopupManager::Instance()->OpenPopup(popupToOpen);
    Panel().Log(activityName);
}

ShrineUI& BaseShrinePanelButtonUI::Panel() const { return *GetObject().GetInParents<ShrineUI>(); }

namespace {

// Leads the hero on show to the wardrobe.
class StylistButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(StylistButtonUI, BaseShrinePanelButtonUI)

    void Start() override {
        // The base already asks for the dot, and through it for the class of the current hero, so
        // there must be one by then.
        BaseShrinePanelButtonUI::Start();
        CityBus().AddEventListener<OnAnyNotSeenStylistItemClickedEvent>(this, &StylistButtonUI::UpdateNotificationIcon);
        // The dot depends on the class on show, so it has to be asked again whenever another hero
        // steps forward.
        CityManager::Instance()->Shrine().OnSummonUpdated.Add(this, &StylistButtonUI::UpdateNotificationIcon);
    }
    const std::string& HeroClass() const { return CityManager::Instance()->CurrentSummon()->Class; }
    bool ShouldShowNotificationIcon() const override {
        return StylistUI::ShouldStylistShowNewItemsNotificationForClass(*Game().GetDeravClass(HeroClass()));
    }
    bool IsOffered() const override { return TownHall().isStylistUnlocked; }
    // Goes past popupToOpen, since the wardrobe needs to know the class it is opened for.
    void OpenPopup() override {
        Panel().Log(activityName);
        StylistUI::Open(HeroClass(), false);
    }
};

// To all pets, tamed or not.
class PetsButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(PetsButtonUI, BaseShrinePanelButtonUI)

    bool ShouldShowNotificationIcon() const override { return false; }
    bool IsOffered() const override { return TownHall().isPetHouseUnlocked(); }
};

// Explains once more what the deeper Basin gives.
class LessonButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(LessonButtonUI, BaseShrinePanelButtonUI)

    bool ShouldShowNotificationIcon() const override { return false; }
    bool IsOffered() const override { return TownHall().isShrineUpgraded(); }
    // Replays the tutorial instead of opening a popup by name.
    void OpenPopup() override {
        Panel().Log(activityName);
        TutorialFlows::ReTriggerShrine();
    }
};

// Has no listeners of its own: its dot follows the loop and the account changes of the base, which
// also opens the popup.
class UpdateCheckButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(UpdateCheckButtonUI, BaseShrinePanelButtonUI)

    bool ShouldShowNotificationIcon() const override { return UpdaterManager::IsUpdateAvailable(); }
    bool IsOffered() const override { return UpdaterManager::IsFeatureEnabled(); }
};

} // namespace
