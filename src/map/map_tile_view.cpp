/*
 * Shows a tile's content, the hero beside it, and whether he can get there. Setup picks the icon
 * by the tile's type, and SetTilePlayerTile shares the room between icon and hero. The glow joins
 * two things: the reach last told to UpdateNodeState, and the tile's own IsWorthAVisit, asked anew
 * each time. Nothing watches the tile, so ShowGlow has to be called when its answer may have
 * changed. The progress of a road is kept in its strip, not here.
 */
#include "map/map_tile_view.h"

#include "app/audio_system.h"
#include "engine/draw/strip_renderer.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "map/encounter_container.h"
#include "map/map_tile.h"

REFLECTION_TYPE(MapTileView, Component, IconParent, IconPositionVSPlayer, PlayerPositionVSIcon, anim, nodeAnim, tileOff,
                glow, feedbackOffColor)

void MapTileView::Setup(const MapTile& newTile) {
    // Kept even for an empty tile, which returns below without an icon: the glow asks the tile
    // whatever its type is.
    tile = &newTile;
    std::string name;
    switch (tile->type) {
    case MapTileType::NONE: return;
    case MapTileType::ENCOUNTER: name = "EncounterContainer"; break;
    case MapTileType::EVENT: name = "EventIcon"; break;
    // A popupName of "RestCursedPopup" leads to "MapIcons/RestCursedPopupIcon".
    case MapTileType::CUSTOM: name = tile->popupName + "Icon"; break;
    // A resource tile must have its resourceData by now, as it is read unchecked.
    case MapTileType::RESOURCE: name = tile->resourceData->resourceType + "Icon"; break;
    }
    iconObject = Object::TryInstantiate("MapIcons/" + name, IconParent.Get());
    // The tile goes on without an icon; the methods below check for that.
    if (!iconObject) return Log::Error("there is no icon MapIcons/" + name);
    if (auto* enemies = iconObject->Get<EncounterContainer>()) enemies->Setup(tile->currentEnemy);
}

void MapTileView::RemoveIcon() {
    if (iconObject) iconObject->Destroy();
    iconObject = nullptr;
    // MapTile::ClearTile sets the type to NONE before it calls this, and that is what puts out the
    // glow of an ordinary tile.
    ShowGlow();
}

static void Settle(Object& object, Object& place) {
    object.SetParent(&place);
    Tween::MoveLocal(object, vec3(0), 0.15f);
    Tween::Rotate(object, quat(1, 0, 0, 0), 0.15f);
}

void MapTileView::SetTilePlayerTile(Object* figure, bool tileHasContent) {
    if (figure && !tileHasContent) {
        // A slide begun by Settle would otherwise go on moving the figure after it has been placed
        // here.
        Tween::KillAll(figure);
        figure->SetParent(IconParent.Get());
        figure->GetTransform().SetLocalPosition(vec3(0));
        figure->GetTransform().SetLocalRotation(quat(1, 0, 0, 0));
    } else if (figure) Settle(*figure, *PlayerPositionVSIcon);
    // Once the hero has left, the icon moves back to the middle.
    if (iconObject && tileHasContent) Settle(*iconObject, figure ? *IconPositionVSPlayer : *IconParent);
}

void MapTileView::ShowCannotReachFeedback() {
    // Brings the disc back to its own colour first. The two loops return to the colour they
    // started from, so a quick second tap would otherwise keep a half-blended one.
    cannotReachTween.Complete();
    cannotReachTween = Tween::Tint(tileOff, feedbackOffColor, 0.1f).Ease(Ease::OutSine).Loops(2, Loop::YoYo);
}

void MapTileView::PlayPressedAnimation() { nodeAnim->SetTrigger("Pressed"); }

void MapTileView::UpdateNodeState(bool reachable, bool animate) {
    // Reads the old State and so has to come before SetBool. A node that was already on gets
    // "Setup" even when animate is set.
    bool turnsOn = animate && !nodeAnim->GetBool("State");
    nodeAnim->SetBool("State", reachable);
    nodeAnim->SetTrigger(turnsOn ? "ChangeState" : "Setup");
    reached = reachable;
    ShowGlow();
}

void MapTileView::ShowGlow() { glow->SetActive(reached && tile && tile->IsWorthAVisit()); }

void MapTileView::UpdatePathState(bool endReachable, StripRenderer& renderer) {
    renderer.values.Set("_AnimationProgress", endReachable ? 1.f : 0.f);
}

Task<> MapTileView::AnimatePath(Ref<StripRenderer> renderer, int animationDir) {
    // A road that has begun to fill is left alone, without a second sound. UpdatePathState can set
    // it back to 0.
    if (renderer->Value("_AnimationProgress").x > 0) co_return;
    // Grows by 1.8 a second, so a road takes about 0.56 seconds whatever its length.
    for (float progress = 0; progress <= 1; progress += Clock::deltaTime * 1.8f) {
        renderer->values.Set("_AnimationProgress", progress);
        renderer->values.Set("_AnimationDir", float(animationDir));
        co_await NextFrame();
    }
    // The loop ends when progress passes 1 and does not write that value; the last one shown may
    // be 0.98.
    renderer->values.Set("_AnimationProgress", 1.f);
    AudioSystem::TriggerEvent("OnTileUnlocked");
}

void MapTileView::Trigger(std::string_view name) {
    if (anim) anim->SetTrigger(name);
}
// With no animator the length is 0, so OpenDoor adds no time for it.
float MapTileView::AnimationLength() const { return anim ? anim->Length() : 0; }
