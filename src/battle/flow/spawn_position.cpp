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
    // Above the panel and its icons: on the screen that is equally far for everybody.
    auto& view = Character->View->GetTransform();
    float distance = view.Position().z - camera->GetTransform().Position().z;
    SelectionObject->GetTransform().SetPosition(view.ToWorld(vec3(0, Character->View->Height(), 0)) +
                                                vec3(0, 0.044f, 0) * distance);
}
