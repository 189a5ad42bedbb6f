#include "battle/flow/spawn_position.h"

#include "battle/combatants/character.h"

REFLECTION_TYPE(SpawnPosition, Component, view, SelectionObject)

Character* SpawnPosition::Living() const { return Character && Character->IsAlive() ? Character : nullptr; }

void SpawnPosition::Select(bool on) {
    if (SelectionObject) SelectionObject->SetActive(on);
}
