/*
 * Turns spent energies into fury, which is read from the meter as a percentage. Fury raises the
 * damage dealt and taken alike, draws white energies at its thresholds, and pays for one revival
 * after each Bind. Bind has to run first, since it fills the thresholds that the event and the
 * start of a turn go through.
 */
#include "classes/berserker_skill.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/player_state.h"

REFLECTION_TYPE(BerserkerSkill, SkillDefinition, energyCountMultiplier, energyThresholdsList)

float BerserkerSkill::Fury() const { return Meter().currentDamageProgress; }

void BerserkerSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    hasRevive = false;
    Bus().AddEventListener(this, &BerserkerSkill::OnEnergyUsedEventHandler);
    // Thresholds that the present fury already meets are marked, so the next energy does not count
    // as crossing them.
    for (int threshold : energyThresholdsList) energyThresholds[threshold] = Fury() >= float(threshold);
}

void BerserkerSkill::Unbind() { Bus().RemoveEventListener(this, &BerserkerSkill::OnEnergyUsedEventHandler); }

void BerserkerSkill::OnEnergyUsedEventHandler(const OnPlayerChargeItem& event) {
    if (!IsHost(event.playerID)) return;
    float before = Fury();
    AddProgress(event.efficiency > 0.5f ? float(energyCountMultiplier) : 1);
    for (auto& [threshold, reached] : energyThresholds) {
        // Fires only on the step that crosses: with a threshold of 30, going from 28 to 31 draws
        // one energy. One large step may cross several and draws for each.
        if (reached || before >= float(threshold) || Fury() < float(threshold)) continue;
        reached = true;
        SkillHost->Draw(EnergyType::WhiteEnergy, false);
    }
}

// Every threshold reached draws again each turn. No method here but Bind clears a mark, so the
// draws go on even if fury falls.
void BerserkerSkill::OnStartTurn() {
    for (auto& [threshold, reached] : energyThresholds)
        if (reached) SkillHost->Draw(EnergyType::WhiteEnergy, false);
}

void BerserkerSkill::DamageMultiplier(const ItemAction&, float& damage) const {
    // With 50 fury, 10 damage becomes 15; without fury it stays 10.
    damage += float(Round(damage * Fury() / 100));
}
void BerserkerSkill::OnDamageTakeMultiplier(Character&, float& damage) {
    damage += float(Round(damage * Fury() / 100));
}

void BerserkerSkill::OnBeforeDie(Character&) {
    // Dying without fury does not use up the revival.
    if (hasRevive || Fury() <= 0) return;
    hasRevive = true;
    TellUsed();
    OnRevive.Raise();
    Heal(1);
}

void BerserkerSkill::Heal(float multiplier) {
    auto& host = *SkillHost;
    // 80 maximum HP at 50 fury and a multiplier of 1 heal 40. Worked out before the meter is
    // touched, as it depends on the fury.
    host.Heal(float(Round(host.currentStats->MaxHP() * Fury() / 100 * multiplier)));
    AddProgress(0, true);
    AudioSystem::TriggerEvent("OnBerserkerSkill");
    ShowEffect(host);
}

// Half of it cools down.
void BerserkerSkill::OnEndBattleBeforeSaveState(PlayerState& playerState) {
    if (playerState.Rules().fightsFresh) playerState.skillProgress->Reset();
    else AddProgress(-float(Round(Fury() * 0.5f)));
}
