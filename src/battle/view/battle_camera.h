// The camera of the battlefield, as the rules of the battle see it.
#pragma once

#include "engine/scenes.h"

class Player;

class BattleCamera : public Component, public Single<BattleCamera> {
public:
    virtual void Setup(Player& player) = 0;
    virtual void PunchPosition(vec3 offset, float duration) = 0;
};
