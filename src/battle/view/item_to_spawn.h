// The picture of an item in a fighter's hand, while the item is in use.
#pragma once

#include "engine/draw/renderer.h"

class Animator;

class ItemToSpawn : public Component {
public:
    REFLECTED_TYPE(ItemToSpawn)

    std::vector<Ref<Renderer>> renders;          // without any, nothing is shown and nobody waits for it
    Ref<Animator> anim;                          // moves with the fighter's action; or none
    bool skipSpawn = false, skipDespawn = false; // there at once, gone at once
    std::string OverrideNameOnSpawn;             // that clips know it by

    // 1: as it is; 0: small, and nothing but light.
    void Show(float share);

protected:
    void Awake() override;

private:
    std::vector<vec4> originalColors; // of the renderers
};
