// Three-Step Recipe: every third energy decides. If it completes its card, all three colours take effect, the
// stronger the more the card costs; otherwise it was a mess.
#pragma once

#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "core/common_types.h"
#include "items/item_action.h"

struct OnPlayerUseEnegyOnAnItem;

// The brew. It never outlasts a battle.
class AlchemistSkillActivationProgress : public SkillActivationProgress {
public:
    AlchemistSkillActivationProgress() : SkillActivationProgress(3) {}

    std::vector<EnergyType> LoadedEnergies;
};

class AlchemistSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(AlchemistSkill)

    float energyCountMultiplier = 1;
    int redEnergyDamage = 0, greenEnergyHeal = 0, blueEnergyShield = 0; // for each slot of the card
    ItemAction redAction, greenAction, blueAction, whiteAction;

    Event<bool> OnBrewed;                     // whether it was a recipe; its energies are still loaded
    Event<EnergyType, Character*> OnLaunched; // an effect is on its way

    void PrepareMeter(PlayerState& playerState) const override;
    void Bind(Character& character) override;
    void Unbind() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;
    void Execute(Character& character) override;

private:
    struct Load {
        EnergyType type;
        Character* receiver;
    };
    AlchemistSkillActivationProgress& Brew() const;
    const ItemAction& ActionOf(EnergyType type) const;
    int Strength(int base, int itemEnergyCount) const;
    void OnEnergyUsedEventHandler(const OnPlayerUseEnegyOnAnItem& event);
    void EvaluateEnergies(const std::vector<EnergyType>& energyTypes, Character& character);
    Task<> ReachDelay(std::vector<Load> loads, int itemEnergyCount);
    void Reach(const Load& load, int itemEnergyCount);

    int itemEnergyCount = 0; // slots of the card that completed the brew
    bool bind = false;
};
