// The identity of a map event, and, in a run, what was decided there.
#pragma once

#include "core/map_records.h"

// A condition under which an event may appear; the kinds stand with the events.
class IMapEventMetaRequirement : public Polymorphic {
public:
    REFLECTED(IMapEventMetaRequirement)
    virtual bool CanBeShown() const = 0;
};

struct MapEventData {
    std::string eventName; // of the event's asset
    float eventID = 0;
    bool canBeRepeatead = false;
    bool mainEvent = false;
    std::vector<MapEventRequirement> eventsRequirements;
    std::vector<Owned<IMapEventMetaRequirement>> metaEventRequirements;
    std::string decisionMade;

    REFLECTED(MapEventData)
};
