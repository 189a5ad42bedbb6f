// Makes a perk more or less likely to be offered, by what the hero carries and is.
#pragma once

#include "engine/reflect.h"

class PlayerState;

class IDynamicWeight : public Polymorphic {
public:
    REFLECTED(IDynamicWeight)
    virtual float GetWeight(const PlayerState& playerState) const = 0;
};
