// Shows a map event: its picture, what is going on there, and a button for each thing that the hero can do.
#pragma once

#include "core/map_event_data.h"
#include "map/option_popup.h"

class EventBanner;
class Label;
class MapEventAction;

// The parts that the dialogs of all events have.
class EventView : public Component {
public:
    REFLECTED_TYPE(EventView)

    Ref<Label> titleLabel, descriptionLabel;
    Ref<EventBanner> banner;
    Ref<Object> offerContainer; // for what a special event shows
    Ref<Object> buttonsContainers;
    TemplateRef buttonTemplate, firstButtonTemplate;

protected:
    void LateUpdate() override; // a high dialog moves down, so that the hero's panel doesn't cover its title

private:
    Ref<RectTransform> panel;
};

class EventPopup : public OptionPopup {
public:
    REFLECTED_TYPE(EventPopup)
    EventPopup() { popupType = PopupType::EVENT; }

    MapEventData eventData; // what the run will remember of it

    void SetupMapEvent(std::shared_ptr<MapEventAsset> event) final;
    void Setup(MapTile& tile) override;

protected:
    // Dialogs that choose something for the player put it into the event's actions here. False: there is nothing to
    // decide, and the dialog closes.
    virtual bool Prepare(MapEventAsset& /*event*/) { return true; }

    Object* OfferContainer() const { return Need<EventView>().offerContainer.Get(); }
    void OnDestroy() override;

private:
    void OnTap(const std::string& decisionMade, const std::vector<Owned<MapEventAction>>& mapEventActions);
};
