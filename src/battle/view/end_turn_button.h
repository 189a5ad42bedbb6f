// Reminds a player who has nothing left to do that the turn can be ended.
#pragma once

#include "engine/object.h"

class Character;

class EndTurnButton : public Component {
public:
    REFLECTED_TYPE(EndTurnButton)

protected:
    void Start() override;
    void OnDisable() override;

private:
    void TryPing();
    void StopPinging();
    Task<> WaitAndPing();

    Ref<Object> vfxContainer; // the glow around the button
    float timeToWaitToStartPinging = 1;
    TaskHandle energyWaitRoutine;
};
