// Tells the battle which energy the player holds.
#pragma once

#include "engine/event.h"

class Energy;

class BattleEvents : public Referable {
public:
    BattleEvents() { instance = this; }
    static BattleEvents* Instance() { return instance.Get(); } // none outside battles

    Event<Energy*> OnEnergyGrabbed, OnEnergyReleased;

private:
    static inline Ref<BattleEvents> instance;
};
