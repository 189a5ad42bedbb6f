/*
 * Counts the energies in the cost of each item the host uses and turns every threshold passed into
 * a level of the blessing. The meter holds the total, which gaining a level doesn't lower, and
 * level holds the steps taken; the charge since the last step is worked out from both. A total
 * brought into the battle is turned into levels at its start.
 */
#include "classes/paladin_skill.h"

#include "battle/combatants/character.h"
#include "battle/flow/battle_manager.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "items/item_scriptable.h"
#include "perks/statuses/paladin_blessing_status.h"

REFLECTION_TYPE(PaladinSkill, SkillDefinition, paladinBlessingStatus, energyLevelThresholds,
                paladinBlessingInfoUITemplate, paladinBlessingInfoUISmallTemplate, paladinInfoDescriptions)

float PaladinSkill::CurrentCharge() const { return Meter().currentDamageProgress - float(LastThreshold()); }
int PaladinSkill::TargetNextLevel() const {
    // With thresholds 3, 7 and 12, level 1 gives 7 - 3 = 4. A total of 5 is then a CurrentCharge
    // of 2 out of 4.
    return level < MaxLevel() ? energyLevelThresholds[size_t(level)] - LastThreshold() : -1;
}

LocalizedText PaladinSkill::LevelExplanation(int ofLevel) const {
    // Levels count from 1 and the list from 0, so level 0 or one past the list throws.
    return paladinInfoDescriptions.at(size_t(ofLevel) - 1).With(paladinBlessingStatus->Numbers(ofLevel));
}

void PaladinSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    Bus().AddEventListener(this, &PaladinSkill::OnPlayerUsedItemEventHandler);
    auto& battle = *BattleManager::Instance();
    battle.OnBattleEnd.Add(this, &PaladinSkill::OnBattleEnd);
    battle.OnBattleStart.Add(this, &PaladinSkill::OnBattleStart);
    AddProgress(0); // so that the bar hears how full it is
}

void PaladinSkill::Unbind() { Bus().RemoveEventListener(this, &PaladinSkill::OnPlayerUsedItemEventHandler); }

void PaladinSkill::OnPlayerUsedItemEventHandler(const OnPlayerUseItemEvent& event) {
    if (level >= MaxLevel() || !IsHost(event.playerID)) return;
    int levelBefore = level;
    float before = Meter().currentDamageProgress, prayers = float(event.itemInfo->cost->size());
    // Compares with the total before this item, so one item can bring several levels and none
    // comes twice: going from 2 to 8 passes 3 and 7, but not 12.
    for (int threshold : energyLevelThresholds)
        if (before < float(threshold) && before + prayers >= float(threshold)) LevelUpBlessing();
    // Comes after the levels, so that whoever hears of the new charge measures it from the new
    // level.
    AddProgress(prayers);
    if (level > levelBefore) ShowEffect(*SkillHost);
}

void PaladinSkill::LevelUpBlessing() {
    level++;
    TellUsed("Level " + std::to_string(level));
    SkillHost->ApplyStatusEffect({paladinBlessingStatus->Clone()}, SkillHost.Get());
    OnSkillLevelUp.Raise();
}

// Levels for a charge that was brought along.
void PaladinSkill::OnBattleStart() {
    for (int threshold : energyLevelThresholds) {
        // The thresholds ascend, so the first one out of reach ends the search.
        if (Meter().currentDamageProgress < float(threshold)) break;
        LevelUpBlessing();
        AddProgress(0);
    }
}

void PaladinSkill::OnStartTurn() {
    if (Meter().exhausted) AddProgress(0, true);
}

void PaladinSkill::OnBattleEnd() {
    auto& battle = *BattleManager::Instance();
    battle.OnBattleEnd.RemoveAllOf(this);
    battle.OnBattleStart.RemoveAllOf(this);
    AddProgress(0, true);
}

void PaladinSkill::OnEndBattleBeforeSaveState(PlayerState& playerState) { playerState.skillProgress->Reset(); }
