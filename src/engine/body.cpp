#include "engine/body.h"

#include "engine/time.h"

REFLECTION_TYPE(Body, Component, kinematic, radius, gravity, bounce, floor, room)

namespace {
std::vector<Body*> bodies; // that are active
}

void Body::OnEnable() { bodies.push_back(this); }
void Body::OnDisable() { std::erase(bodies, this); }

void Body::Explode(vec3 center, float strength, float reach) {
    for (auto* body : bodies) {
        vec3 away = body->GetTransform().Position() - center;
        float distance = glm::length(away);
        if (body->kinematic || distance >= reach) continue;
        vec3 direction = distance > 1e-4f ? away / distance : vec3(0, 1, 0);
        body->AddImpulse(direction * strength * (1 - distance / reach));
    }
}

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
    velocity -= normal * speed * (1 + left);
    vec3 along = velocity - normal * glm::dot(velocity, normal);
    velocity -= along * 0.05f;
    angularVelocity *= 0.95f;
}

void Body::PushApart(Body& other) {
    vec3 away = GetTransform().Position() - other.GetTransform().Position();
    float distance = glm::length(away), depth = radius + other.radius - distance;
    if (depth <= 0) return;
    vec3 normal = distance > 1e-4f ? away / distance : vec3(0, 1, 0);
    GetTransform().SetPosition(GetTransform().Position() + normal * depth * 0.5f);
    other.GetTransform().SetPosition(other.GetTransform().Position() - normal * depth * 0.5f);
    float speed = glm::dot(velocity - other.velocity, normal);
    if (speed >= 0) return;
    vec3 exchange = normal * speed * (1 + std::min(bounce, other.bounce)) * 0.5f;
    velocity -= exchange;
    other.velocity += exchange;
}

void Body::FixedUpdate() {
    if (kinematic) return;
    auto& transform = GetTransform();
    velocity.y -= gravity * Clock::fixedStep;
    transform.SetPosition(transform.Position() + velocity * Clock::fixedStep);
    if (float turn = glm::length(angularVelocity); turn > 1e-4f)
        transform.SetRotation(glm::angleAxis(turn * Clock::fixedStep, angularVelocity / turn) * transform.Rotation());
    if (room) {
        // Each pair once; the later one in the list is the one that looks.
        for (auto* other : bodies) {
            if (other == this) break;
            if (!other->kinematic && other->room == room) PushApart(*other);
        }
        auto walls = room->GetBounds();
        for (int axis = 0; axis < 3; axis++) {
            if (walls.Size()[axis] < radius * 2) { // a flat room
                velocity[axis] = 0;
                continue;
            }
            vec3 normal(0);
            normal[axis] = 1;
            HitWall(normal, walls.min[axis] + radius - transform.Position()[axis]);
            HitWall(-normal, transform.Position()[axis] + radius - walls.max[axis]);
        }
    }
    if (floor) HitWall({0, 1, 0}, *floor + radius - transform.Position().y);
}
