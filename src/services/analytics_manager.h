// An older analytics interface. Its events stay in the process; developers can listen to them.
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
