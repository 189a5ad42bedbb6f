/*
 * Makes the figure of an enemy from its own template or the common one, scales it by rank and
 * fills in its pictures.
 */
#include "map/npc_map_character_view.h"

#include "battle/combatants/enemy_ai_base.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/random.h"

REFLECTION_TYPE(NPCMapCharacterView, Component)

NPCMapCharacterView* NPCMapCharacterView::Create(const EnemyAIBase& enemy, Object& place) {
    auto own = "DeravViews/CharactersMapViews/" + enemy.enemyName;
    auto* view = Object::Instantiate<NPCMapCharacterView>(Object::HasTemplate(own) ? own : "Map/Enemy", &place);
    view->LoadBaseView(enemy.enemyName);
    float size = enemy.enemyType == EnemyType::Boss ? 1.5f : enemy.enemyType == EnemyType::Elite ? 1.12f : 1;
    view->GetTransform().SetLocalScale(view->GetTransform().LocalScale() * size);
    return view;
}

void NPCMapCharacterView::LoadBaseView(const std::string& enemyName) {
    // PlayerMapPetHandler compares this name to see whether the right pet is already there.
    GetObject().name = enemyName;
    // Parts that have a sprite from their template keep it.
    for (auto* part : GetObject().GetAllInChildren<SpriteRenderer>(true))
        if (!part->sprite) part->sprite = SpriteRef("enemy-" + enemyName);
    // A random offset, so that figures of one template needn't move in step.
    if (auto* anim = GetObject().GetInChildren<Animator>(true)) anim->SetFloat("CycleOffset", Chance::Range(0.f, 1.f));
}
