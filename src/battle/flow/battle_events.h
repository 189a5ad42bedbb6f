// The events that tell the battle which Energy the player is dragging.
#pragma once

#include "core/game_event_system.h"

class Energy;

// On the live bus. playerID: of the combatant that it belongs to.
struct OnEnergyGrabbedEvent : GameEvent {
    std::string playerID;
    ::Energy* energy = nullptr;
};
struct OnEnergyReleasedEvent : GameEvent {
    std::string playerID;
    ::Energy* energy = nullptr;
};

class BattleEvents : public Referable {
public:
    BattleEvents() { instance = this; }
    static BattleEvents* Instance() { return instance.Get(); } // none outside battles

    Event<Energy*> OnEnergyGrabbed, OnEnergyReleased;

private:
    static inline Ref<BattleEvents> instance;
};
