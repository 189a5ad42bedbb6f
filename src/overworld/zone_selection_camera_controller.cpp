/*
 * Glides the camera towards targetPos and tells the map which area lies beneath it. Taps and drags
 * only set the target; each Update first picks the area, which gives the height, and then moves a
 * share of the way within bounds. Setup must have given those bounds before the first Update.
 */
#include "overworld/zone_selection_camera_controller.h"

#include "engine/draw/camera.h"
#include "engine/time.h"
#include "overworld/overworld_manager.h"
#include "overworld/overworld_map.h"
#include "overworld/zone_area.h"

REFLECTION_TYPE(ZoneSelectionCameraController, Component, camera, lerpSpeed, dragForce, targetOffset)

void ZoneSelectionCameraController::SetPosition(const Object& start) {
    plane = Plane::Through(vec3(0), vec3(0, 1, 0));
    LerpToTarget(start);
}
void ZoneSelectionCameraController::LerpToTarget(const Object& target) {
    targetPos = target.GetTransform().Position() + targetOffset;
}

void ZoneSelectionCameraController::Update() {
    CheckForArea();
    MoveToTargetPosition();
}

void ZoneSelectionCameraController::CheckForArea() {
    auto& map = *OverworldManager::Instance()->currentMapInstance;
    auto& areas = map.Areas();
    float z = camera->GetTransform().Position().z;
    // Searched from the back, so areas must be sorted by rising startingZ: with 0, 40 and 90, a
    // camera at 50 gets the second. In front of the first, area and height stay as they are.
    for (size_t i = areas.size(); i-- > 0;) {
        if (z < areas[i]->startingZ) continue;
        cameraHeight = areas[i]->extraHeight;
        return map.ChangeArea(int(i));
    }
}

void ZoneSelectionCameraController::MoveToTargetPosition() {
    // Kept at 1 or less so that a long frame ends on the target: speed 4 and half a second would
    // give 2 and overshoot.
    float share = std::clamp(lerpSpeed * Clock::deltaTime, 0.f, 1.f);
    auto& place = camera->GetTransform();
    vec3 from = place.Position(), to = glm::mix(from, vec3(targetPos.x, cameraHeight, targetPos.z), share);
    // Each axis for itself: at the edge of the map the camera still goes along it.
    for (int axis = 0; axis < 3; axis++) {
        vec3 candidate = from;
        candidate[axis] = to[axis];
        if (bounds->GetBounds().Contains(candidate)) from = candidate;
    }
    place.SetPosition(from);
}

void ZoneSelectionCameraController::OnDrag(PointerEvent& event) {
    auto first = Input::FirstTouch();
    if (!first || first->finger != event.finger || Clock::deltaTime <= 0) return;
    // What the finger would do in a sixtieth of a second: the ground keeps up with it at any frame rate.
    float evened = 1 / (60 * Clock::deltaTime);
    // Counted from where the camera is now, so a drag replaces an older glide.
    targetPos = camera->GetTransform().Position() +
                PlanePositionDelta(event.position, event.position - event.delta) * dragForce * evened;
}

vec3 ZoneSelectionCameraController::PlanePositionDelta(vec2 inputPosition, vec2 prevInputPosition) const {
    auto before = camera->RayThrough(prevInputPosition), now = camera->RayThrough(inputPosition);
    auto hitBefore = plane.Hit(before), hitNow = plane.Hit(now);
    if (!hitBefore || !hitNow) return vec3(0);
    // Before minus now: the camera goes against the finger, which holds the ground.
    return before.At(*hitBefore) - now.At(*hitNow);
}
