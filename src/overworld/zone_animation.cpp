/*
 * Spreads colour over a land by writing a centre and a distance into each listed material; the two
 * fixed states set the distance at once, Unlock lets it grow.
 */
#include "overworld/zone_animation.h"

#include "engine/motion/tween.h"

REFLECTION_TYPE(ZoneAnimation, Component, center, maxDistance, desaturateMaterials)

void ZoneAnimation::Awake() { SetCenter(center->GetTransform().Position()); }

void ZoneAnimation::SetCenter(vec3 point) {
    for (auto& material : desaturateMaterials) material->values.Set("_DesaturateCenter", vec4(point, 0));
}
void ZoneAnimation::SetProgression(float distance) {
    for (auto& material : desaturateMaterials) material->values.Set("_DesaturateProgress", distance);
}

void ZoneAnimation::SetUnlockedState() {
    progress = 1;
    SetProgression(maxDistance);
}
void ZoneAnimation::SetLockedState() {
    progress = 0;
    SetProgression(0);
}

void ZoneAnimation::Unlock(std::function<void()> callback) {
    // The distance grows with value: at 0.25 and the default maxDistance of 100 it is 25. callback
    // may be empty.
    Tween::Value(this, 0.f, 1, 0.5f, [this](float value) {
        progress = value;
        SetProgression(maxDistance * value);
    }).OnComplete(this, [callback] {
        if (callback) callback();
    });
}
