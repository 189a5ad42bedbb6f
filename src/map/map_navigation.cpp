// How the hero gets about on the run map: taps, walks, and the tiles that light up behind what was cleared.
#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/save_manager.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/ui/pointer_system.h"
#include "items/map_inventory.h"
#include "map/bezier_spline.h"
#include "map/map.h"
#include "map/map_camera.h"
#include "map/map_tile_view.h"
#include "map/map_ui.h"
#include "map/player_map_character_view.h"

// Follows one finger from Began to Ended. It pans the camera in every frame of the touch, and at
// the end decides whether it was a tap. Whatever blocks the map also drops the touch, so lifting
// the finger later does nothing.
void Map::Update() {
    auto* inventory = MapInventory::Instance();
    auto touch = Input::FirstTouch();
    if (!touch || !currentMap || BlockInput || !MapIsReady() || (inventory && inventory->IsOpen)) {
        isTouched = false; // a finger that comes down on something else never becomes a tap
        return;
    }
    if (PointerSystem::IsOverInterface()) return;
    if (touch->phase == Touch::Phase::Began) {
        // The finger takes over from a glide that is still running.
        mapCamera->CancelTransitionToCenter();
        tapPos = startTapPos = touch->position;
        isTouched = true;
        isTap = !PointerSystem::IsSecondTap(tapPos) && !PointerSystem::IsLateTap(tapPos);
    }
    if (!isTouched) return;
    // Needs tapPos from the frame before; if that were updated first, the distance moved would be
    // zero.
    mapCamera->CameraUpdate(tapPos);
    tapPos = touch->position;
    if (touch->phase != Touch::Phase::Ended) return;
    isTouched = false;
    // A tap may stray by 5 percent of the screen's diagonal: on 1080 by 1920 that is about 110
    // pixels. The &= keeps a touch that was ruled out at its beginning ruled out.
    isTap &= glm::distance(touch->position, startTapPos) < glm::length(Screen::Size() * 0.05f);
    if (isTap && !IsRunning(travelingRoutine)) OnTap(touch->position);
}

// A tap on the hero's own tile runs its arrival again, which brings back a dialog left for later.
// Any other tile is a place to walk to.
void Map::OnTap(vec2 position) {
    if (!MapIsReady() || PopupManager::Instance()->IsAnyPopupBeingClosed()) return;
    auto hit = Rays::First(Camera::Main()->RayThrough(position), Layers::Mask(Layers::Find("MapTile")));
    auto* tile = hit ? hit->collider->GetObject().GetInParents<MapTile>() : nullptr;
    if (!tile) return;
    tile->view->PlayPressedAnimation();
    if (currentPlayerTile == tile) CheckEventOnCurrentNode(*tile);
    else MoveTo(*tile);
    GameEventSystem.Dispatch(OnMapTapNodeEvent());
    AudioSystem::TriggerEvent("OnTilePressed");
}

void Map::MoveTo(MapTile& target) {
    // An empty way means the target cannot be reached; the hero stays and the tile shows it.
    auto path = currentMap->FindWay(*currentPlayerTile, target);
    if (path.empty()) {
        if (target.view) target.view->ShowCannotReachFeedback();
        return;
    }
    auto& game = Game();
    if (game.LastPopupMustBeClear()) game.ClearLastPopupData();
    if (currentPlayerTile->view)
        currentPlayerTile->view->SetTilePlayerTile(nullptr, currentPlayerTile->type != MapTileType::NONE);
    // Already the destination while the hero still walks. The record gets the new index only in
    // GoToTile, once he has arrived. It must be read before the path is moved away in the next
    // line.
    currentPlayerTile = path.back().endTile;
    travelingRoutine = StartTask(GoToTile(std::move(path)));
}

// Owns the path, since the walk outlasts the call that started it. Without a figure the walk is
// skipped, but the arrival takes place all the same.
Task<> Map::GoToTile(std::vector<MapTileConnection> path) {
    BlockInput = true;
    if (mapUI) mapUI->EnableButtons(false);
    if (playerMapCharacterView) {
        playerMapCharacterView->GetObject().SetParent(mapParent.Get());
        playerMapCharacterView->RunningThroughMap(true);
        for (auto& connection : path) co_await Walk(connection);
        playerMapCharacterView->RunningThroughMap(false);
    }
    BlockInput = false;
    if (mapUI) mapUI->EnableButtons(true);
    PutHeroOnTile();
    Record().playerTileIndex = currentPlayerTile->Index();
    // Saved before the tile takes effect, so the hero is on record as standing where its dialog,
    // key or door belongs.
    Game().saveManager->SaveGameState();
    // Cleared before the arrival is handled, so Update no longer takes the hero for travelling.
    travelingRoutine.reset();
    CheckEventOnCurrentNode(*currentPlayerTile);
    // If only doors are left, ShowWayOut has sent the camera to one of them, and centering would
    // stop that glide.
    if (mapCamera && !ShowWayOut()) mapCamera->CenterPlayer();
}

// How long the way is, by thirty steps.
static float LengthOf(const BezierSpline& path, bool backwards) {
    float length = 0;
    vec3 before = path.GetPoint(backwards ? 1 : 0);
    for (int i = 1; i < 29; i++) {
        vec3 point = path.GetPoint(float(backwards ? 30 - i : i) / 30);
        length += glm::distance(before, point);
        before = point;
    }
    return length;
}

// Moves the figure along one connection, a frame at a time, and takes the camera along. The end
// tile must have a view, because its icon gives the height and the goal.
Task<> Map::Walk(const MapTileConnection& connection) {
    auto& path = *connection.path;
    auto& hero = playerMapCharacterView->GetTransform();
    auto& view = *connection.endTile->view;
    auto& goal = view.IconParent->GetTransform();
    // As near to the camera as he will stand beside others: else he slips behind them as he arrives, and back.
    vec3 inFront = goal.Forward() * view.PlayerPositionVSIcon->GetTransform().LocalPosition().z;
    // The spline is stored in one direction. From its far end, t is turned round and so is the
    // direction the hero looks in.
    bool backwards = connection.startingProgress != 0;
    // A way of up to 4.5 units takes half a second; longer ones are walked at 9 units a second, so
    // 9 units take one second. The lower limit on the length prevents a division by zero.
    float speed = 2 * std::min(4.5f / std::max(LengthOf(path, backwards), 1e-3f), 1.f);
    for (float t = 0; t < 1; t += Clock::deltaTime * speed) {
        float at = backwards ? 1 - t : t;
        hero.SetPosition(path.GetPoint(at) + vec3(0, goal.LocalPosition().y, 0) + inFront);
        playerMapCharacterView->LookAlong(path.GetDirection(at) * (backwards ? -1.f : 1.f));
        mapCamera->FollowPlayer();
        co_await NextFrame();
    }
    // The last frame of the loop falls short of t = 1, so he is set down on the goal itself.
    hero.SetPosition(goal.Position() + inFront);
}

// ---- what can be reached

bool Map::ShowWayOut() {
    auto left = currentMap->UnlockedTiles(nullptr);
    std::erase_if(left, [](auto* tile) { return !tile->IsWorthAVisit(); });
    // The check for empty matters, as all_of is true for an empty list. The answer is true only
    // when something is left to visit and all of it is doors.
    bool onlyDoors = !left.empty() && std::ranges::all_of(left, [&](auto* tile) {
        return std::ranges::count(currentMap->doorMapTiles, tile) > 0;
    });
    if (onlyDoors && mapCamera) mapCamera->BringIntoView(left[0]->GetTransform().Position());
    return onlyDoors;
}

void Map::PropagateInitialMapTiles() {
    auto& cleared = Record().completedTile;
    auto& tiles = currentMap->AllMapTiles();
    MapTile* origin = nullptr; // of what was cleared a moment ago: the rest lights up before the player's eyes
    // The flag is taken down as it is read, so the tiles light up once and not again the next time
    // the map is built.
    if (std::exchange(Game().propagateFromLastCompletedMapTile, false) && !cleared.empty())
        for (auto* tile : tiles)
            if (tile->Index() == cleared.back()) origin = tile;
    auto unlocked = currentMap->UnlockedTiles(origin);
    auto isUnlocked = [&](MapTile* tile) {
        return std::find(unlocked.begin(), unlocked.end(), tile) != unlocked.end();
    };
    for (auto* tile : tiles) {
        if (!tile->view) return;
        tile->view->UpdateNodeState(isUnlocked(tile), false);
        // A path counts as open only when the tiles at both of its ends are unlocked.
        for (auto& connection : tile->connections)
            MapTileView::UpdatePathState(isUnlocked(tile) && isUnlocked(connection.endTile), *connection.pathRenderer);
    }
    // Called by hand, as if the tile had just been cleared.
    if (origin) OnTileClearedHandler(origin);
}

void Map::OnTileClearedHandler(MapTile* tile) {
    tile->OnTileCleared.Remove(this, &Map::OnTileClearedHandler);
    // A fresh list for each wave, shared by all its branches; it lives as long as one of them
    // still runs.
    if (tile->view) StartTask(PropagateReachable(tile, std::make_shared<std::vector<MapTile*>>()));
}

// Lights one tile, then its paths, then starts itself for each neighbour not yet taken. A
// neighbour lights up 0.18 + 0.3 = 0.48 seconds after the tile before it.
Task<> Map::PropagateReachable(MapTile* tile, Tiles checkedTiles) {
    co_await Until([this] { return MapIsReady(); });
    co_await Seconds(0.3f);
    tile->view->UpdateNodeState(true, true);
    checkedTiles->push_back(tile);
    // An occupied tile lights up, but the wave ends there: what lies behind it must wait until it
    // is cleared.
    if (tile->isOcupated) co_return;
    for (auto& connection : tile->connections)
        StartTask(MapTileView::AnimatePath(connection.pathRenderer, connection.startingProgress));
    co_await Seconds(0.18f);
    for (auto& connection : tile->connections) {
        if (std::find(checkedTiles->begin(), checkedTiles->end(), connection.endTile) != checkedTiles->end()) continue;
        // Noted before its task starts. That task waits before it notes itself, and in the
        // meantime another branch could start the same tile again.
        checkedTiles->push_back(connection.endTile);
        StartTask(PropagateReachable(connection.endTile, checkedTiles));
    }
}
