#include "battle/flow/spawn_position.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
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
    auto* camera = Camera::Main();
    if (!camera || !Character || !Character->View) return;
    constexpr float room = 150; // on the screen: for the panel and its icons
    vec3 up(0, 1, 0), head = Character->View->GetTransform().ToWorld(up * Character->View->Height());
    float unit = camera->ToScreen(head + up).y - camera->ToScreen(head).y;
    SelectionObject->GetTransform().SetPosition(head + up * (room / unit));
}
