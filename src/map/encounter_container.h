// The enemies of an encounter, small, on their tile of the map.
#pragma once

#include "engine/definition.h"
#include "engine/object.h"

class Animator;
class EnemyAIBase;

class EncounterContainer : public Component {
public:
    REFLECTED_TYPE(EncounterContainer)

    void Setup(const std::vector<Shared<EnemyAIBase>>& enemies);

private:
    Ref<Animator> anim;                         // arranges the places for one, two or three
    std::vector<Ref<Object>> enemiesContainers; // the leader's first
};
