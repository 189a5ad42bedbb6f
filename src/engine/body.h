// Simple physics for a ball: it falls, bounces and can be pushed.
#pragma once

#include "engine/object.h"

#include <optional>

class Body : public Component {
public:
    REFLECTED_TYPE(Body)

    bool kinematic = false; // stands still, or is moved by others
    float radius = 0.5f;
    float gravity = 9.81f;
    float bounce = 0.4f;        // how much of its speed is left after it
    std::optional<float> floor; // a height in the world; without one it falls for ever

    vec3 velocity{0}, angularVelocity{0}; // the latter in radians a second around each axis

    void AddImpulse(vec3 impulse) { velocity += impulse; }
    void AddAngularImpulse(vec3 impulse) { angularVelocity += impulse; }
    void Stop(); // where it is, and kinematic

protected:
    void FixedUpdate() override;

private:
    void HitWall(vec3 normal, float depth); // normal: from the wall to the body
};
