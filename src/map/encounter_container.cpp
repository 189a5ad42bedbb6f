/*
 * Places each enemy in the container of the same index, leaves out those beyond the last
 * container, and sets the animator's trigger named after the number placed, "2" for two.
 */
#include "map/encounter_container.h"

#include "battle/combatants/enemy_ai_base.h"
#include "engine/motion/animator.h"
#include "map/npc_map_character_view.h"

REFLECTION_TYPE(EncounterContainer, Component, anim, enemiesContainers)

void EncounterContainer::Setup(const std::vector<Shared<EnemyAIBase>>& enemies) {
    size_t count = std::min(enemies.size(), enemiesContainers.size());
    for (size_t i = 0; i < count; i++) NPCMapCharacterView::Create(*enemies[i], *enemiesContainers[i]);
    anim->SetTrigger(std::to_string(count));
}
