/*
 * Builds the dialog of a map event and carries out the decision that the player taps.
 * SetupMapEvent copies the event's data, lets Prepare fill in the actions and then makes one
 * button for each label. OnTap notes the decision in the run's record and saves before it closes
 * the dialog and runs the actions, which may open another event.
 */
#include "events/event_popup.h"

#include "core/current_run.h"
#include "engine/draw/screen.h"
#include "engine/log.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "events/event_banner.h"
#include "events/event_run.h"
#include "events/map_event_button.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(EventView, Component, titleLabel, descriptionLabel, banner, offerContainer, buttonsContainers,
                buttonTemplate, firstButtonTemplate, panel)
REFLECTION_TYPE(EventPopup, OptionPopup)

void EventView::LateUpdate() {
    constexpr float above = 340; // the hero's panel, and the half of the ribbon that stands out
    float screen = Screen::Size().y, foot = panel->AnchorMin().y * screen;
    // The top edge may reach up to the screen's height less the safe area and above. On a screen
    // of 2000 with a safe area of 50 that is 1610; a panel of 1500 on a foot of 200 ends at 1700
    // and moves down by 90.
    float excess = foot + panel->Size().y - (screen - Screen::SafeArea().top - above);
    // No further down than foot, or the lower edge would leave the screen.
    panel->SetAnchoredPosition({0, -std::clamp(excess, 0.f, foot)});
}

void EventPopup::SetupMapEvent(std::shared_ptr<MapEventAsset> event) {
    OptionPopup::SetupMapEvent(event);
    eventData = event->eventData;
    eventData.metaEventRequirements.clear();
    // Has to come before the buttons, so that the actions' Setup finds what Prepare put into them.
    if (!Prepare(*event)) {
        EndOption(true);
        Game().SavePlayerState();
        return CloseInstant();
    }
    auto& view = Need<EventView>();
    LocalizedLabel::Show(*view.titleLabel, event->Title);
    LocalizedLabel::Show(*view.descriptionLabel, event->Description);
    view.banner->Show(*event);
    // Labels, decisions and action lists share one index, so each label needs an entry in the
    // other two.
    for (size_t i = 0; i < event->ButtonsLabels.size(); i++) {
        auto& actions = event->ActionList[i].ActionList;
        auto& look = i == 0 ? view.firstButtonTemplate : view.buttonTemplate;
        auto& button = *look.Instantiate<MapEventButton>(view.buttonsContainers.Get());
        button.eventName = eventData.eventName;
        button.Setup(event->ButtonsLabels[i], event->DesicionID[i], actions);
        for (auto& action : actions) // a mistake in one costs what its button says, not the way out
            if (action) Log::Guard(eventData.eventName + " " + event->DesicionID[i], [&] { action->Setup(button); });
        button.OnTapButton.Add(this, &EventPopup::OnTap);
    }
}

void EventPopup::Setup(MapTile& tile) {
    // EventRun::OpenEvent calls this right after SetupMapEvent, which may already have closed the
    // dialog.
    if (!IsClosing()) OptionPopup::Setup(tile);
}

void EventPopup::OnTap(const std::string& decisionMade, const std::vector<Owned<MapEventAction>>& mapEventActions) {
    // A second tap while the dialog is closing would record the event and run its actions twice.
    if (IsClosing()) return;
    if (!decisionMade.empty()) GameAnalyticsManager::TriggerDecisions(eventData.eventName, decisionMade);
    eventData.decisionMade += decisionMade;
    auto& game = Game();
    Record().CompletedEvents.push_back(eventData);
    EndOption(true);
    auto& tile = EventRun::Tile();
    tile.SetSeed(tile.Seed());
    game.SavePlayerState();
    CrashReportContext::TrackActionEventDecision(eventData.eventName, decisionMade);
    Close();
    auto event = mapEvent; // the actions are its own
    for (auto& action : mapEventActions)
        if (action && game.CurrentPlayerState()) action->Execute(); // one before it may have ended the run
    // Of several results the player sees one at a time.
    PopupManager::Instance()->HideCovered();
}

void EventPopup::OnDestroy() {
    if (!mapEvent) return;
    for (auto& [actions] : mapEvent->ActionList)
        for (auto& action : actions)
            if (action) action->OnEventDestroyed();
}
