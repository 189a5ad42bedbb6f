// Chili Fury: every energy adds some. It makes all hits harder, those taken too, brings white energies, and
// once a battle it saves from death.
#pragma once

#include <map>

#include "classes/skill_definition.h"

struct OnPlayerChargeItem;

class BerserkerSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(BerserkerSkill)

    int energyCountMultiplier = 1;         // fury of an energy that isn't mostly wasted
    std::vector<int> energyThresholdsList; // of fury, each of which brings white energies

    Event<> OnRevive;

    void Bind(Character& character) override;
    void Unbind() override;
    void DamageMultiplier(const ItemAction& cloneAction, float& damage) const override;
    void OnDamageTakeMultiplier(Character& character, float& damage) override;
    void OnBeforeDie(Character& character) override;
    void OnStartTurn() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;

private:
    TextArguments Numbers() const override { return {energyThresholdsList.begin(), energyThresholdsList.end()}; }
    void OnEnergyUsedEventHandler(const OnPlayerChargeItem& event);
    float Fury() const; // per cent
    void Heal(float multiplier);

    std::map<int, bool> energyThresholds; // whether they were reached in this battle
    bool hasRevive = false;               // and won't again
};
