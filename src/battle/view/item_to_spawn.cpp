/*
 * Blends the item's size and colours between a small, bright start and its normal look.
 */
#include "battle/view/item_to_spawn.h"

#include "engine/motion/animator.h"

REFLECTION_TYPE(ItemToSpawn, Component, renders, anim, skipSpawn, skipDespawn, OverrideNameOnSpawn)

static const vec4 onlyLight(10);

void ItemToSpawn::Awake() {
    if (!OverrideNameOnSpawn.empty()) GetObject().name = OverrideNameOnSpawn;
    // A missing renderer gets a colour too, so that both lists keep the same indices for Show.
    for (auto& renderer : renders) originalColors.push_back(renderer ? renderer->Value("_Color", vec4(1)) : vec4(1));
}

void ItemToSpawn::Show(float share) {
    GetTransform().SetLocalScale(glm::mix(vec3(0.1f, 0.1f, 1), vec3(1), share));
    for (size_t i = 0; i < originalColors.size(); i++)
        if (renders[i]) renders[i]->values.Set("_Color", glm::mix(onlyLight, originalColors[i], share));
}
