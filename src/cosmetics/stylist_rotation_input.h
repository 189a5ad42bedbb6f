// Turns the slime in the wardrobe when a finger drags across it. Slimes are flat pictures, so only what they wear moves
// round the body.
#pragma once

#include "engine/ui/pointer.h"

class StylistRotationInput : public Component, public Draggable {
public:
    REFLECTED_TYPE(StylistRotationInput)

    void Setup(Object& toMove); // a figure; it faces the player
    void TurnRound();           // once, to show itself

    void OnDrag(PointerEvent& event) override;

protected:
    void LateUpdate() override;

private:
    void Face(float degrees); // 0: towards the player

    Ref<Object> deravToMove;
    float angle = 0, toAngle = 0;
    float heldAt = 0; // what it holds, from its middle
};
