// The identity of a map event, and, in a run, what was decided there.
#pragma once

#include "core/condition.h"
#include "core/map_records.h"

struct MapEventData {
    std::string eventName; // of the event's asset
    float eventID = 0;
    bool canBeRepeatead = false;
    bool mainEvent = false;
    std::vector<MapEventRequirement> eventsRequirements;
    Condition::List metaEventRequirements; // under which it may appear
    std::string decisionMade;

    REFLECTED(MapEventData)
};
