#include "battle/flow/spawn_position.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"

REFLECTION_TYPE(SpawnPosition, Component, view, turnPlace, SelectionObject)

Character* SpawnPosition::Living() const { return Character && Character->IsAlive() ? Character : nullptr; }

void SpawnPosition::Select(bool on) {
    if (!SelectionObject) return;
    SelectionObject->SetActive(on);
    // Above the panel of whoever stands here, however tall.
    if (Character && Character->View)
        SelectionObject->GetTransform().SetPosition(Character->View->GetTransform().ToWorld(vec3(0, 1, 0)) +
                                                    vec3(0, 0.45f, 0));
}
