// The camera over the run map: it looks down at a slant, goes with the hero and with the finger, or looks from
// above at all of it.
#pragma once

#include "engine/motion/tween.h"

class MapUI;

class MapCamera : public Component {
public:
    REFLECTED_TYPE(MapCamera)

    Event<bool> OnChangeCameraModeAnimation; // it begins to look another way; it has done so

    void SetupCamera(Object& figure, MapUI* mapUI);
    void CameraUpdate(vec2 tapPos); // follows the finger, which was there a frame ago
    void FollowPlayer();
    void CenterPlayer();
    void BringIntoView(vec3 place); // ahead, no farther than it must
    void CancelTransitionToCenter();
    void BattleAnimation(); // dives onto the hero's tile
    void ChangeCameraMode();

    bool IsCameraTransitioningToCenter() const { return IsRunning(centerPlayerRoutine); }
    static bool CenitalModeOn(); // looks from above, also on the next map

    vec3 GetCameraPosition(vec3 target) const; // from where, turned as it is, it looks straight at the target

protected:
    void LateUpdate() override;

private:
    struct Pose {
        vec3 position{0};
        quat rotation{1, 0, 0, 0};
    };
    Pose TopDownPose() const;
    void CenitalMode(float duration);
    vec3 PositionToSee(vec3 target, float height) const; // from where it is seen in the middle, so high on the screen
    void StepBack(); // until all that can be reached from the start is seen below the panels
    Task<> CenterPlayerRoutine(float time);
    Task<> GlideTo(vec3 goal, float time);
    void Constraint();

    Ref<Object> playerMapCharacterView;
    TaskHandle centerPlayerRoutine;
    Pose previous;    // to return to from above
    float panels = 0; // on the screen: below them the map is free
    Tween PositionTopDownTween, RotationTopDownTween;
    bool cenital = false, inBattleAnimation = false;
};
