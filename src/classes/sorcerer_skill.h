// Outburst: cards store charge, and one energy lets all of it out as the attack of its colour.
#pragma once

#include "classes/skill_definition.h"
#include "core/common_types.h"
#include "items/item_action.h"

class StatusEffect;
struct OnPlayerUseItemEvent;
struct OnSorcererEnergyConsumedEvent;

class SorcererSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(SorcererSkill)

    // Damage of each unit of charge; of green that of one hit.
    float redEnergyDamageMultiplier = 0, blueEnergyDamageMultiplier = 0, greenEnergyDamageMultiplier = 0,
          whiteEnergyDamageMultiplier = 0;
    Shared<StatusEffect> burnStatus, freezeStatus, poisonStatus;
    ItemAction redAction, greenAction, blueAction, whiteAction;
    int energyChargeMultiplier = 1; // charge for each slot of a card

    // For the bar: the colour, how much was let out, and at whom.
    Event<EnergyType, int, const std::vector<Character*>&> OnAttack;

    ItemAction CalculateRedAction(int charge) const;
    ItemAction CalculateBlueAction(int charge) const;
    ItemAction CalculateGreenAction() const; // of one hit
    ItemAction CalculateWhiteAction(int charge) const;
    std::shared_ptr<StatusEffect> CalculatePoisonStatus(int charge) const; // of all hits together

    void Bind(Character& character) override;
    void Unbind() override;
    IEnergyProjectable* EnergyInput() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;
    void Execute(Character& character) override;

private:
    void OnItemUse(const OnPlayerUseItemEvent& event);
    void OnSorcererEnergyConsumedEventHandler(const OnSorcererEnergyConsumedEvent& event);
    void OnBattleEnd();
    static Task<> AttackDelay(Character& character, ItemAction action, std::vector<Character*> at);
    static Task<> PoisonAttackDelay(Character& character, ItemAction action, int charges);

    EnergyType consumedEnergyType = EnergyType::None;
    int currentCharge = 0;
};
