/*
 * Shows one decision together with the notes its actions add, and raises OnTapButton for the first
 * tap. Setup keeps only a pointer to the caller's action list, so that list must live as long as
 * the button can be tapped.
 */
#include "events/map_event_button.h"

#include "app/hint.h"
#include "core/purse.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(MapEventButton, Component, button, label, noteLabel)

void MapEventButton::Setup(LocalizedText text, const std::string& decisionID,
                           const std::vector<Owned<MapEventAction>>& actions) {
    desicion = decisionID;
    actionsToExecute = &actions;
    LocalizedLabel::Show(*label, std::move(text));
    noteLabel->GetObject().SetActive(false);
    button->OnClick.Add(this, &MapEventButton::Tap);
}

void MapEventButton::AddNote(const LocalizedText& consequence) {
    if (!consequence) return;
    // Notes nest in the order they were added: A, B and then C give event_and(event_and(A, B), C).
    notes = notes ? LocalizedText{"Events", "event_and", {notes, consequence}} : consequence;
    noteLabel->GetObject().SetActive(true);
    LocalizedLabel::Show(*noteLabel, notes);
}

void MapEventButton::AddPrice(const LocalizedText& note, const Price& price) {
    AddNote(note);
    if (!Purse::OfRun().CanPay(price)) Disable(GoldMissing(price.gold, Purse::OfRun().Gold()));
}

void MapEventButton::Disable(const LocalizedText& reason) { LockWith(*button, reason); }

void MapEventButton::Tap() {
    // The flag is set before the event is raised, so a second tap raises nothing, even from inside
    // a handler.
    if (!std::exchange(tapped, true)) OnTapButton.Raise(desicion, *actionsToExecute);
}
