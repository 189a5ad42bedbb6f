/*
 * Moves the camera over the run map in two modes, a slanted one that pans and follows and one from
 * above that stands still. SetupCamera must come first, as it stores the figure and the free part
 * of the screen that later calculations use. In the slanted mode the finger, the walking hero and
 * the glides set the position, and LateUpdate then holds it within the map. The flag cenital
 * switches all of that off while the camera is above, and previous keeps the pose to come back to.
 * Glides share one task handle, so a new one stops the old.
 */
#include "map/map_camera.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/storage/preferences.h"
#include "map/map.h"
#include "map/map_ui.h"

REFLECTION_TYPE(MapCamera, Component)

static constexpr float modeSeconds = 0.5f;
static constexpr float tileHeight = 150; // with what waits on it
static constexpr float farthestBack = 1.5f;
// 625 / 60 is about 10.4 units for a drag along the longer side of the screen.
static constexpr float panSpeed =
    125 * 5 / 60.f; // over a whole screen, in the world: the ground stays under the finger

// On the screen: a tile there stands free of the buttons.
static float Lowest() { return 270 + Screen::SafeArea().bottom; }

bool MapCamera::CenitalModeOn() { return Preferences::GetInt("CenitalOn") == 1; }

void MapCamera::SetupCamera(Object& figure, MapUI* mapUI) {
    playerMapCharacterView = &figure;
    // Without an interface the whole height of the screen counts as free.
    panels = mapUI ? mapUI->PanelsEnd() : Screen::Size().y;
    // Comes before the camera is aimed, because the height it sets decides where the view meets
    // the ground.
    StepBack();
    GetTransform().SetPosition(GetCameraPosition(figure.GetTransform().Position()));
    previous = {GetTransform().Position(), GetTransform().Rotation()};
    if (mapUI) {
        mapUI->OnCenterPlayerButton.Add(this, &MapCamera::CenterPlayer);
        mapUI->OnCenitalCamera.Add(this, &MapCamera::ChangeCameraMode);
    }
    if (!CenitalModeOn()) return CenterPlayer();
    OnChangeCameraModeAnimation.Raise(true);
    CenitalMode(modeSeconds);
}

// Finds the point that the camera looks at on the target's level and shifts the camera by what is
// missing. From (0, 10, 0), looking at (0, 0, 5), a target at (2, 0, 9) gives (2, 10, 4): height
// and rotation stay.
vec3 MapCamera::GetCameraPosition(vec3 target) const {
    Ray view{GetTransform().Position(), GetTransform().Forward()};
    auto distance = Plane::Through(target, vec3(0, 1, 0)).Hit(view);
    return view.origin + target - (distance ? view.At(*distance) : vec3(1));
}

// Goes back from the target along the view ray until the camera's present height is reached. With
// the camera 10 above the target and a ray of (0, -0.8, 0.6), the factor is -12.5 and the result
// lies 10 above and 7.5 before the target. The ray must not be level, or ray.y would be zero.
vec3 MapCamera::PositionToSee(vec3 target, float height) const {
    vec3 ray = Need<Camera>().RayThrough({Screen::Size().x / 2, height}).direction;
    return target + ray * ((GetTransform().Position().y - target.y) / ray.y);
}

void MapCamera::StepBack() {
    auto& map = *Map::Instance()->currentMap;
    // A hero already under way keeps the usual height.
    if (Map::Instance()->currentPlayerTile != map.startingTile) return;
    vec3 start = map.startingTile->GetTransform().Position(), last = start;
    // A boss stands before the door, and both are to be seen.
    for (auto* tile : map.BossMap ? map.AllMapTiles() : map.UnlockedTiles(nullptr))
        if (vec3 at = tile->GetTransform().Position(); (map.BossMap || tile->isOcupated) && at.z > last.z) last = at;
    // How much ground is seen between buttons and panels grows with the camera's height.
    vec3 at = GetTransform().Position();
    // Both positions show the same point, once at the lower edge and once at the upper, so the gap
    // between them is the length of ground in view.
    float seen = PositionToSee(start, Lowest()).z - PositionToSee(start, panels - tileHeight).z;
    // If 10 units are seen and 13 are needed, the height grows by 1.3; 20 would stop at 1.5, and 6
    // leave it unchanged.
    at.y *= std::clamp((last.z - start.z) / seen, 1.f, farthestBack);
    GetTransform().SetPosition(at);
}

void MapCamera::CameraUpdate(vec2 tapPos) {
    auto touch = Input::FirstTouch();
    if (cenital || !touch) return;
    // Old position minus new: the camera moves against the finger. Both axes are divided by the
    // longer side, so a slanted drag keeps its direction.
    vec2 moved = (tapPos - touch->position) / std::max(Screen::Size().x, Screen::Size().y) * panSpeed;
    GetTransform().SetPosition(GetTransform().Position() + vec3(moved.x, 0, moved.y));
}

void MapCamera::FollowPlayer() {
    if (cenital) return;
    vec3 at = GetTransform().Position(), goal = GetCameraPosition(playerMapCharacterView->GetTransform().Position());
    // Covers a share of the remaining way in each frame, a tenth at 0.05 seconds. The limit of 1
    // keeps a frame longer than half a second from overshooting.
    GetTransform().SetPosition(glm::mix(at, goal, std::min(2 * Clock::deltaTime, 1.f)));
}

void MapCamera::CenterPlayer() {
    // The tween would set the position too, and the two would pull against each other.
    if (cenital || PositionTopDownTween.IsPlaying()) return;
    CancelTransitionToCenter();
    centerPlayerRoutine = StartRoutine(CenterPlayerRoutine(0.5f));
}

void MapCamera::BringIntoView(vec3 place) {
    if (cenital || PositionTopDownTween.IsPlaying()) return;
    CancelTransitionToCenter();
    vec3 goal = GetTransform().Position();
    // The larger z wins, so the camera moves ahead or stays, never back. A place already seen
    // below the panels leaves the goal where the camera is.
    goal.z = std::max(goal.z, PositionToSee(place, panels - tileHeight).z);
    centerPlayerRoutine = StartRoutine(GlideTo(goal, 0.8f));
}

Task<> MapCamera::CenterPlayerRoutine(float time) {
    vec3 goal = GetCameraPosition(Map::Instance()->currentPlayerTile->GetTransform().Position());
    goal.y = GetTransform().Position().y;
    return GlideTo(goal, time);
}

// Goal and time are taken by value because the task runs on over many frames.
Task<> MapCamera::GlideTo(vec3 goal, float time) {
    vec3 start = GetTransform().Position();
    for (float t = 0; t < 1; t += Clock::deltaTime / time) {
        GetTransform().SetPosition(glm::mix(start, goal, glm::smoothstep(0.f, 1.f, t)));
        co_await NextFrame();
    }
    // The loop ends once t reaches 1, without having set that last position.
    GetTransform().SetPosition(goal);
}

void MapCamera::CancelTransitionToCenter() { StopTask(centerPlayerRoutine); }

void MapCamera::BattleAnimation() {
    // Keeps Constraint from holding the dive back at the map's limits.
    inBattleAnimation = true;
    CancelTransitionToCenter();
    if (!cenital) centerPlayerRoutine = StartRoutine(CenterPlayerRoutine(0.2f));
    vec3 tile = Map::Instance()->currentPlayerTile->GetTransform().Position();
    tile -= GetTransform().Forward() * 1.5f; // the ground must still be seen before the cover is down
    // The delay leaves 0.2 seconds for the centering above; from above there is none, and the dive
    // begins at once. Either way it is over after 1.5 seconds.
    Tween::Move(this, tile, cenital ? 1.5f : 1.3f).Delay(cenital ? 0 : 0.2f).Ease(Ease::InBack);
}

// ---- from above

// All tiles between buttons and panels, and the whole width, whatever the screen's shape.
MapCamera::Pose MapCamera::TopDownPose() const {
    auto& map = *Map::Instance()->currentMap;
    vec2 screen = Screen::Size();
    float low = Lowest(), high = panels - tileHeight;
    float start = map.startingTile->GetTransform().Position().z, end = start;
    for (auto* tile : map.AllMapTiles()) end = std::max(end, tile->GetTransform().Position().z);
    // The larger of what the length and the width need, so both fit. A map 20 units long in a
    // strip of 1000 pixels needs at least 0.02 units per pixel.
    float unit =
        std::max((end - start) / (high - low), 1080 / GeneratedMap::unit / screen.x); // of the screen, on the ground
    float distance = unit * 1920 / 2 / std::tan(glm::radians(Need<Camera>().fieldOfView / 2));
    vec3 middle = map.GetTransform().ToWorld(vec3(0));
    // The free strip does not lie in the middle of the screen. With a height of 1920 and a strip
    // from 270 to 1500 its middle is at 885, 75 pixels below the screen's, so the camera aims 75
    // units of that scale farther ahead.
    middle.z = (start + end + (screen.y - low - high) * unit) / 2;
    // Not quite upright: what is nearer still covers what is farther.
    quat rotation = glm::angleAxis(glm::radians(88.f), vec3(1, 0, 0));
    return {middle - rotation * vec3(0, 0, distance), rotation};
}

// The flag goes up before the flight, so panning, following and Constraint leave the tweens alone.
// Both tweens last equally long, so the end of the rotation stands for both.
void MapCamera::CenitalMode(float duration) {
    cenital = true;
    previous = {GetTransform().Position(), GetTransform().Rotation()};
    auto above = TopDownPose();
    PositionTopDownTween = Tween::Move(this, above.position, duration);
    RotationTopDownTween = Tween::RotateWorld(this, above.rotation, duration).OnComplete(this, [this] {
        OnChangeCameraModeAnimation.Raise(false);
    });
}

void MapCamera::ChangeCameraMode() {
    if (Map::Instance()->BlockInput || IsCameraTransitioningToCenter()) return;
    // Ends a flight still under way, so that CenitalMode does not store a pose from halfway as the
    // one to return to.
    PositionTopDownTween.Complete();
    RotationTopDownTween.Complete();
    bool above = !CenitalModeOn();
    Preferences::SetInt("CenitalOn", above);
    OnChangeCameraModeAnimation.Raise(true);
    if (above) return CenitalMode(modeSeconds);
    PositionTopDownTween = Tween::Move(this, previous.position, modeSeconds);
    RotationTopDownTween = Tween::RotateWorld(this, previous.rotation, modeSeconds).OnComplete(this, [this] {
        // Not before the camera is back: until then Constraint would clamp the flight.
        cenital = false;
        OnChangeCameraModeAnimation.Raise(false);
    });
}

// ---- limits

void MapCamera::LateUpdate() {
    if (!cenital && !inBattleAnimation && Map::Instance() && Map::Instance()->currentMap) Constraint();
}

// From the start just above the buttons to half a screen before the map's far end.
void MapCamera::Constraint() {
    auto& map = *Map::Instance()->currentMap;
    vec3 start = map.GetTransform().ToWorld(vec3(0)), end = map.GetTransform().ToWorld(map.ToWorld({540, 960}));
    start.z = map.startingTile->GetTransform().Position().z;
    // Both limits are worked out at the camera's present height, so clamping leaves the height
    // alone.
    vec3 least = PositionToSee(start, Lowest()), most = GetCameraPosition(end), at = GetTransform().Position();
    // Clamping needs the smaller bound first on every axis, whichever of the two positions that
    // comes from.
    vec3 within = glm::clamp(at, glm::min(least, most), glm::max(least, most));
    if (within != at) GetTransform().SetPosition(within);
}
