/*
 * Gives its bearer effects by CurrentStacks, which serves as the level. Each hook compares it with
 * the thresholds in Level, and those from 6 on repeat or double an earlier effect. The turn hooks
 * heal, draw energy and start delayed blows, while the damage hooks change the number passed to
 * them.
 */
#include "perks/statuses/paladin_blessing_status.h"

#include "battle/combatants/character.h"
#include "battle/flow/pending_blow.h"
#include "battle/view/battle_character_view.h"
#include "perks/powerups/bonus_action.h"
#include "perks/statuses/status_views.h"

REFLECTION_TYPE(PaladinBlessingStatus, StatusEffect, radiantFireAoeAction, damageReducePercent, extraDamagePercent,
                flatHPRegen)

// What the levels add, each from there on.
namespace Level {
constexpr int RadiantFire = 2, Protection = 3, Might = 4, WhiteEnergy = 5, SecondHeal = 6, SecondFire = 7,
              MoreProtection = 8, MoreMight = 9, SecondWhiteEnergy = 10;
}

// Below level 3 this still gives the plain fraction, which Numbers can show; OnPreTakeDamage
// checks the level itself.
float PaladinBlessingStatus::Protection(int level) const {
    return level >= Level::MoreProtection ? 2 * damageReducePercent : damageReducePercent;
}
float PaladinBlessingStatus::Might(int level) const {
    return level >= Level::MoreMight ? 2 * extraDamagePercent : extraDamagePercent;
}

TextArguments PaladinBlessingStatus::Numbers(int level) const {
    return {flatHPRegen, radiantFireAoeAction.Damage(), Round(Protection(level) * 100), Round(Might(level) * 100)};
}

std::shared_ptr<StatusEffect> PaladinBlessingStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                                    Character* from) {
    auto next = StatusEffect::IncreaseStatus(currentState, from);
    // Reaching level 5 or 10 gives a white energy at once to the one who applied it; OnStartTurn
    // brings the bearer's from then on.
    if (from && (next->CurrentStacks == Level::WhiteEnergy || next->CurrentStacks == Level::SecondWhiteEnergy))
        from->Draw(EnergyType::WhiteEnergy, false);
    return next;
}

void PaladinBlessingStatus::AfterUpdatingCharacterView(Character& character) {
    if (!character.View) return;
    if (auto* shown = character.View->GetObject().GetInChildren<BlessingStatusView>(true))
        shown->Setup(CurrentStacks - 1);
}

void PaladinBlessingStatus::OnStartTurn(Character& character) {
    int level = CurrentStacks;
    character.Heal(float(flatHPRegen));
    if (level >= Level::SecondHeal) character.Heal(float(flatHPRegen));
    if (level >= Level::WhiteEnergy) character.Draw(EnergyType::WhiteEnergy, false);
    if (level >= Level::SecondWhiteEnergy) character.Draw(EnergyType::WhiteEnergy, false);
}

void PaladinBlessingStatus::OnEndTurn(Character& character) {
    if (character.IsDead) return;
    if (CurrentStacks >= Level::RadiantFire) character.StartTask(DamageDelay(character, radiantFireAoeAction, 0.2f));
    // Both tasks start now, so the second blow lands about 0.1 seconds after the first.
    if (CurrentStacks >= Level::SecondFire) character.StartTask(DamageDelay(character, radiantFireAoeAction, 0.3f));
}

// Static and with its own copy of the action, so that it needs nothing of the status when it
// resumes. The targets are read only after the delay.
Task<> PaladinBlessingStatus::DamageDelay(Character& character, ItemAction action, float delay) {
    PendingBlow blow;
    co_await Seconds(delay);
    LandBonusAction(character, action, character.targets);
}

void PaladinBlessingStatus::OnPreTakeDamage(Character&, Element, float& damage) {
    if (CurrentStacks < Level::Protection) return;
    // The reduction is rounded, not the result: at 0.1, 20 damage loses 2 and 4 damage loses
    // nothing.
    damage = std::max(0.f, damage - float(Round(damage * Protection(CurrentStacks))));
}

void PaladinBlessingStatus::OnDamageMultiplier(const Character&, const ItemAction&, float& damage) const {
    if (CurrentStacks < Level::Might) return;
    // At 0.25, 12 damage becomes 15, and from level 9 on 18.
    damage += float(Round(damage * Might(CurrentStacks)));
}
