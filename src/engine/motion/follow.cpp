/*
 * Keeps an object at a fixed offset from its target: SetTarget stores place and rotation as seen
 * from the target, and LateUpdate turns them back into world values.
 */
#include "engine/motion/follow.h"

REFLECTION_TYPE(Follow, Component, target)

void Follow::SetTarget(Object* newTarget) {
    target = newTarget;
    if (!target) return;
    auto& leader = target->GetTransform();
    position = leader.ToLocal(GetTransform().Position());
    rotation = glm::inverse(leader.Rotation()) * GetTransform().Rotation();
}

void Follow::LateUpdate() {
    if (!target) return;
    auto& leader = target->GetTransform();
    GetTransform().SetPosition(leader.ToWorld(position));
    GetTransform().SetRotation(leader.Rotation() * rotation);
}
