// A small scene on a tile of the run map: a picture, a few lines, and decisions with consequences.
// The registry's definitions never change; whoever plays one works on its GetClone.
#pragma once

#include "core/map_event_data.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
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
// In data files just the actions.
void ReadCustom(const Json& json, MapEventActionList& list, JsonForm form);
void WriteCustom(const MapEventActionList& list, std::string& out, JsonForm form);

class MapEventAsset : public Definition {
public:
    REFLECTED_TYPE(MapEventAsset)

    MapEventData eventData; // its eventName is the asset's name
    float weight = 0;       // how often it comes up on the maps that draw from its folder
    bool unlocked = true;
    Condition::List conditions;                    // asked before those of its data
    std::string EventPopupTemplate = "EventPopup"; // name of the dialog that shows it
    TemplateRef Banner;                            // its picture, with a place for the hero
    TemplateRef guest;                             // who else is there: a figure ...
    SpriteRef guestPicture;                        // ... or somebody drawn in one piece
    // In the table Events by its name unless told otherwise: "PotOfSoup_title", "_desc", "_opt1" ...
    LocalizedText Title, Description;
    // One each for every button.
    std::vector<std::string> DesicionID;
    std::vector<LocalizedText> ButtonsLabels;
    std::vector<MapEventActionList> ActionList;

    virtual bool Unlocked() const { return unlocked && Condition::AreMet(conditions); }
    virtual bool InMapRequirementCheck(const std::vector<Shared<MapEventAsset>>& /*currentEvents*/) const {
        return true;
    }
    std::shared_ptr<MapEventAsset> GetClone() const;
    // The first action of a decision, if it is of that kind; or none.
    template <class T> T* FirstAction(size_t decision) const {
        if (decision >= ActionList.size() || ActionList[decision].ActionList.empty()) return nullptr;
        return dynamic_cast<T*>(ActionList[decision].ActionList[0].Get());
    }

    void AfterRead();
};
