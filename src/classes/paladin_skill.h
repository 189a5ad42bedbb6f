// Blessing: every slot paid is a prayer. At each step the paladin's blessing grows, and stays for the battle.
#pragma once

#include "classes/skill_definition.h"

class PaladinBlessingStatus;
struct OnPlayerUseItemEvent;

class PaladinSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(PaladinSkill)

    Shared<PaladinBlessingStatus> paladinBlessingStatus;
    std::vector<int> energyLevelThresholds;                                        // of the meter, ascending
    TemplateRef paladinBlessingInfoUITemplate, paladinBlessingInfoUISmallTemplate; // of a level, explained
    std::vector<LocalizedText> paladinInfoDescriptions;                            // by level

    Event<> OnSkillLevelUp;
    int CurrentLevelZeroBased() const { return level; } // levels gained in this battle
    int MaxLevel() const { return int(energyLevelThresholds.size()); }
    float CurrentCharge() const; // since the last level
    int TargetNextLevel() const; // the charge between two levels; -1 when all are gained
    LocalizedText LevelExplanation(int ofLevel) const;

    void Bind(Character& character) override;
    void Unbind() override;
    void OnStartTurn() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;

private:
    void OnPlayerUsedItemEventHandler(const OnPlayerUseItemEvent& event);
    void OnBattleStart();
    void OnBattleEnd();
    void LevelUpBlessing();
    int LastThreshold() const { return level > 0 ? energyLevelThresholds[size_t(level) - 1] : 0; }

    int level = 0;
};
