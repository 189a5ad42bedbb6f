// A small scene on a tile of the run map: a picture, a few lines, and decisions with consequences.
// The registry's definitions never change; whoever plays one works on its GetClone.
#pragma once

#include "core/map_event_data.h"
#include "engine/definition.h"
#include "engine/object.h"
#include "engine/text/texts.h"

class MapEventButton;

// A consequence of a decision. A dialog's copy may remember things between the calls.
class MapEventAction : public Polymorphic, public Referable {
public:
    REFLECTED(MapEventAction)

    virtual void Setup(MapEventButton& /*button*/) {} // the dialog is built: what the button says and whether it works
    virtual void Execute() {}                         // the decision was taken, the dialog is closed
    virtual void OnEventDestroyed() {}
};

struct MapEventActionList {
    std::vector<Owned<MapEventAction>> ActionList;

    REFLECTED(MapEventActionList)
};

class MapEventAsset : public Definition {
public:
    REFLECTED_TYPE(MapEventAsset)

    MapEventData eventData; // its eventName is the asset's name
    bool unlocked = true;
    std::string EventPopupTemplate; // name of the dialog that shows it
    TemplateRef Banner;             // behind the hero in its picture
    LocalizedText Title, Description;
    // One each for every button.
    std::vector<std::string> DesicionID;
    std::vector<LocalizedText> ButtonsLabels;
    std::vector<MapEventActionList> ActionList;

    virtual bool Unlocked() const { return unlocked; }
    virtual bool InMapRequirementCheck(const std::vector<Shared<MapEventAsset>>& /*currentEvents*/) const {
        return true;
    }
    std::shared_ptr<MapEventAsset> GetClone() const;

    void AfterRead();
};
