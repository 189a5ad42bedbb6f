// The bar of a class skill beside its fighter, as the rules of the battle see it.
#pragma once

#include "engine/component.h"

class Character;
class SkillActivationProgress;
class SkillDefinition;

class BattleSkillUI : public Component {
public:
    virtual void Setup(Character& character, const std::shared_ptr<SkillDefinition>& skill,
                       const std::shared_ptr<SkillActivationProgress>& progress) = 0;
};
