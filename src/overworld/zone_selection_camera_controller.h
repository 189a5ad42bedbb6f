// The camera over the story map. A finger draws the ground along; taps let it glide to a place. How high
// it flies depends on the land below, and the map follows it with its bar and its row of zones.
#pragma once

#include "engine/rays.h"
#include "engine/ui/pointer.h"

class Camera;
class Weather;

// It stands above the map in the tree, so that a finger may begin to draw on anything there.
class ZoneSelectionCameraController : public Component, public Draggable {
public:
    REFLECTED_TYPE(ZoneSelectionCameraController)

    void Setup(BoxCollider& newBounds) { bounds = &newBounds; }
    void SetPosition(const Object& start); // glides there, too
    void LerpToTarget(const Object& target);

    void OnDrag(PointerEvent& event) override;

protected:
    void Update() override;

private:
    void CheckForArea();
    void MoveToTargetPosition();
    vec3 PlanePositionDelta(vec2 inputPosition, vec2 prevInputPosition) const;

    Ref<BoxCollider> bounds;
    Ref<::Camera> camera;
    float lerpSpeed = 4;
    float dragForce = 2;
    vec3 targetOffset{0}; // from a chosen place to the camera
    Plane plane;          // the ground
    vec3 targetPos{0};
    float cameraHeight = 0; // of the land below
};
