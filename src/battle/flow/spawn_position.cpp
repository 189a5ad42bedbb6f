#include "battle/flow/spawn_position.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"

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
    // Above the panel of whoever stands here, however tall.
    if (Character && Character->View)
        SelectionObject->GetTransform().SetPosition(
            Character->View->GetTransform().ToWorld(vec3(0, Character->View->Height(), 0)) + vec3(0, 0.52f, 0));
}
