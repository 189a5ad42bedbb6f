/*
 * Moves a ball by its own gravity in fixed steps and keeps it above an optional floor. FixedUpdate
 * changes the speed first, then place and rotation, and last tells HitWall how deep the ball has
 * sunk into the floor.
 */
#include "engine/body.h"

#include "engine/time.h"

REFLECTION_TYPE(Body, Component, kinematic, radius, gravity, bounce, floor)

void Body::Stop() {
    kinematic = true;
    velocity = angularVelocity = vec3(0);
}

void Body::HitWall(vec3 normal, float depth) {
    if (depth <= 0) return;
    auto& transform = GetTransform();
    transform.SetPosition(transform.Position() + normal * depth);
    float speed = glm::dot(velocity, normal);
    if (speed >= 0) return;
    // What only rests on the wall doesn't bounce; along the wall it rubs.
    float left = -speed > gravity * Clock::fixedStep * 2 ? bounce : 0;
    // Taking away more than the whole speed turns it round: at -2 with a bounce of 0.4, 2.8 is
    // added and 0.8 is left.
    velocity -= normal * speed * (1 + left);
    vec3 along = velocity - normal * glm::dot(velocity, normal);
    velocity -= along * 0.05f;
    angularVelocity *= 0.95f;
}

void Body::FixedUpdate() {
    if (kinematic) return;
    auto& transform = GetTransform();
    velocity.y -= gravity * Clock::fixedStep;
    transform.SetPosition(transform.Position() + velocity * Clock::fixedStep);
    if (float turn = glm::length(angularVelocity); turn > 1e-4f)
        transform.SetRotation(glm::angleAxis(turn * Clock::fixedStep, angularVelocity / turn) * transform.Rotation());
    if (floor) HitWall({0, 1, 0}, *floor + radius - transform.Position().y);
}
