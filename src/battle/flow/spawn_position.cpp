/*
 * A place counts as taken only while its last comer lives, so a death frees it without any call.
 * While the selection mark is on, it is placed anew in each LateUpdate, as the panel below it can
 * change its height.
 */
#include "battle/flow/spawn_position.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "engine/draw/camera.h"

REFLECTION_TYPE(SpawnPosition, Component, view, turnPlace, besideBoss, SelectionObject)

Character* SpawnPosition::Living() const { return Character && Character->IsAlive() ? Character : nullptr; }

void SpawnPosition::MakeRoomForABoss() {
    if (!besideBoss) return;
    auto& place = GetTransform();
    place.SetPosition(besideBoss->Position());
    place.SetLocalScale(besideBoss->LocalScale());
}

void SpawnPosition::Select(bool on) {
    if (!SelectionObject) return;
    SelectionObject->SetActive(on);
    // Placed at once, so that the mark does not first show where it stood before.
    LateUpdate();
}

// The mark stands above the panel, which grows with its icons.
void SpawnPosition::LateUpdate() {
    auto* camera = Camera::Main();
    if (!SelectionObject || !SelectionObject->IsActive() || !camera || !Character || !Character->View) return;
    auto* panel = Character->UIView ? Character->UIView->statusUI.Get() : nullptr;
    if (!panel) return;
    constexpr float distance = 34; // on the screen
    auto bar = panel->GetObject().GetRect()->WorldBounds();
    float top = bar.max.y;
    for (auto& icon : panel->statusGrid->ChildList()) top = std::max(top, icon->GetRect()->WorldBounds().max.y);
    vec3 up(0, 1, 0), right(1, 0, 0), head = Character->View->GetTransform().ToWorld(up * Character->View->Height());
    vec2 base(camera->ToScreen(head)), place(bar.Center().x, top + distance);
    // How many screen units one world unit covers at the head, to the right and upwards.
    vec2 unit(camera->ToScreen(head + right).x - base.x, camera->ToScreen(head + up).y - base.y);
    // Turns the distance on the screen back into the world: 50 to the right at 100 per unit moves
    // the mark 0.5 from the head. The depth stays that of the head.
    SelectionObject->GetTransform().SetPosition(head + vec3((place - base) / unit, 0));
}
