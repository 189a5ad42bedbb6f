// The older way to the analytics. Nothing that comes this way leaves the device; whoever develops
// the game can listen.
#pragma once

#include "engine/event.h"
#include "engine/reflect.h"

class AnalyticsManager {
public:
    static Event<std::string_view, const Json&> OnCustomData;

    static void SendCustomData(std::string_view eventName, const Json& properties) {
        OnCustomData.Raise(eventName, properties);
    }
};
