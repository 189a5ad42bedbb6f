// Tells the analytics how the game is played. It hears of everything on the persistent event bus:
// a feature that wants something to be counted raises an event there, and how that looks in the
// analytics is said in one place, with the others.
#pragma once

#include "engine/scenes.h"

class GameEventSystem;

class AnalyticsEventsTrackingManager : public Component, public Single<AnalyticsEventsTrackingManager> {
public:
    REFLECTED_TYPE(AnalyticsEventsTrackingManager)

protected:
    void Awake() override;

private:
    template <class... Events> void ListenTo(GameEventSystem& bus);
    template <class T> void Track(const T& event);
    void UpdateEnvironmentVariables();
};
