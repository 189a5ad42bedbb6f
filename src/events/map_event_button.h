// A decision of a map event: what the player would do, and below it what is known to come of it.
#pragma once

#include "events/map_event_asset.h"

class Button;
class Label;
struct Price;

class MapEventButton : public Component {
public:
    REFLECTED_TYPE(MapEventButton)

    Event<const std::string&, const std::vector<Owned<MapEventAction>>&> OnTapButton; // once

    std::string eventName; // that it belongs to

    void Setup(LocalizedText text, const std::string& decisionID, const std::vector<Owned<MapEventAction>>& actions);

    const std::vector<Owned<MapEventAction>>& Actions() const { return *actionsToExecute; }

    // For the actions, while they are set up.
    void AddNote(const LocalizedText& consequence);
    void AddPrice(const LocalizedText& note, const Price& price); // disabled for who can't pay it
    void Disable(const LocalizedText& reason);                    // the hero can't do that now

private:
    void Tap();

    Ref<Button> button;
    Ref<Label> label, noteLabel;
    LocalizedText notes;
    std::string desicion;
    const std::vector<Owned<MapEventAction>>* actionsToExecute = nullptr; // of the event's copy that the dialog has
    bool tapped = false;
};
