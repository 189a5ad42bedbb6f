// Damage, healing, shield and death of a combatant.
#include "battle/combatants/character.h"

#include "battle/combatants/turn_brains.h"
#include "battle/view/battle_camera.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "items/item.h"
#include "items/item_action_effects.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/status_effect.h"

namespace {

// Damage from 1 to 20 is spread over a punch of 0.1 to 3, and anything outside is held at the
// ends. For 10.5 the share is 9.5 / 19 = 0.5 and the punch 1.55.
void PunchCamera(float damage) {
    auto* camera = BattleCamera::Instance();
    if (!camera) return;
    float share = (std::clamp(damage, 1.f, 20.f) - 1) / 19;
    camera->PunchPosition({Lerp(0.1f, 3, share), 0, 0}, 0.5f);
}

} // namespace

// Statuses add first, then power-ups, statuses and the skill multiply. With a base of 10, a status
// adding 2 and a power-up of 1.5 the result is 18; the other way round it would be 17. An action
// on oneself gets the power-ups only.
float Character::DamageOf(const ItemAction& action) {
    float damage = action.Damage();
    if (!action.self) EachStatus([&](StatusEffect& status) { status.OnAddDamage(*this, action, damage); });
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.DamageMultiplier(this, action, damage); });
    if (action.self) return damage;
    EachStatus([&](StatusEffect& status) { status.OnDamageMultiplier(*this, action, damage); });
    if (playerState && Skill) Skill->DamageMultiplier(action, damage);
    return damage;
}

// Weakness is looked up first and wins if an element is in both lists.
float Character::DamageFactor(Element element) const {
    auto holds = [&](auto& elements) { return std::find(elements.begin(), elements.end(), element) != elements.end(); };
    return holds(currentStats->weakElements) ? weakness : holds(currentStats->strongElements) ? resistance : 1;
}

// Piercing needs a shield to pierce, unless the attacker has the sunderer perk, which makes it
// count against bare health too. Without an attacker only the shield matters.
bool Character::Pierces(bool pierceDamage, const Character* attacker, float shield) {
    return pierceDamage && (shield > 0 || (attacker && attacker->currentStats->HasSundererPerk()));
}

// The action must have a user, whose hooks work out the damage before this one's own hooks see it.
// Statuses are applied after the hit, so a debuff the action brings doesn't affect its own damage.
void Character::TakeDamage(const ItemAction& action, bool applyStatusEffects, bool applyAnimEffects,
                           bool cameFromItem) {
    auto* user = action.user;
    float damage = user->DamageOf(action);
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBeforeDamageByAction(*this, action, damage, cameFromItem); });
    TakeDamage(damage, action.element, action.pierceDamage, applyAnimEffects, user);
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnTakeDamageByAction(action, *this, cameFromItem); });
    if (!applyStatusEffects) return;

    if (!action.debuffs.empty()) {
        OnApplyDebuff.Raise(action.debuffs);
        ApplyStatusEffect(action.debuffs, user);
    }
    if (!action.buffs.empty()) {
        OnApplyBuff.Raise(action.buffs);
        // Buffs go to the attacker, although this runs on the one who was hit.
        user->ApplyStatusEffect(action.buffs, user);
    }
}

void Character::TakeDamage(float damage, Element element, bool pierceDamage, bool applyAnimEffects,
                           const Character* attacker) {
    EachStatusBackwards([&](StatusEffect& status) { status.OnPreTakeDamage(*this, element, damage); });
    if (playerState && Skill) Skill->OnDamageTakeMultiplier(*this, damage);
    CalculateAndApplyDamage(damage, element, pierceDamage, false, applyAnimEffects, attacker);
    EachStatusBackwards([&](StatusEffect& status) { status.OnPostDamageTaken(*this); });
    // CalculateAndApplyDamage has already updated the statuses, but before the OnPostDamageTaken
    // hooks; this second call catches what those have ended or changed.
    UpdateStatus();
}

void Character::CalculateAndApplyDamage(float damage, Element element, bool pierceDamage, bool ignoreShield,
                                        bool applyAnimEffects, const Character* attacker) {
    float factor = DamageFactor(element);
    // Halves round to the even number: 10 at 0.75 is 7.5 and becomes 8, while 6 gives 4.5 and
    // becomes 4. The extra for piercing is multiplied in afterwards.
    float hit = std::nearbyint(factor * damage);
    if (applyAnimEffects) PunchCamera(hit);
    // An ignored shield counts as none: the hit goes to health and the shield keeps its value.
    float shield = ignoreShield ? 0 : currentStats->CurrentShield;
    if (Pierces(pierceDamage, attacker, shield)) hit *= ItemAction::PIERCE_EXTRA_DAMAGE;
    if (shield > 0) {
        // The whole hit is passed on; UpdateShield sends what the shield can't hold to the health.
        UpdateShield(-hit, 1);
    } else {
        UpdateHealth(-hit, factor);
        if (applyAnimEffects) React(DeravAnimations::takeDamage);
    }
    UpdateStatus();
}

void Character::React(DeravAnimations animation) {
    // An animation of its own attack isn't interrupted by a hit.
    if (View && !IsAttacking()) View->PlayAnimation(animation, 0, false);
}

void Character::TakeDamageByStatusEffect(StatusEffect& effect, int damage, Element element, bool pierceDamage,
                                         bool ignoreShield) {
    // Skips TakeDamage and with it the status and skill hooks around a hit. No attacker is given,
    // so piercing adds nothing when the shield is ignored or absent.
    CalculateAndApplyDamage(float(damage), element, pierceDamage, ignoreShield, true);
    OnTakeDamageForStatusEffect.Raise(&effect);
}

// A forecast that leaves health and shield alone but calls the same hooks as a real hit, so a hook
// with side effects would have them here too. Health and shield are summed: with 12 and 5, damage
// of 17 kills and 16 doesn't.
bool Character::WouldDieIfDamageTaken(const ItemAction& action) {
    float damage = action.user->DamageOf(action);
    EachStatusBackwards([&](StatusEffect& status) { status.OnPreTakeDamage(*this, action.element, damage); });
    if (playerState && Skill) Skill->OnDamageTakeMultiplier(*this, damage);
    float factor = DamageFactor(action.element);
    if (factor != 1) damage = std::nearbyint(damage * factor);
    if (Pierces(action.pierceDamage, action.user, currentStats->CurrentShield))
        damage = std::nearbyint(damage * ItemAction::PIERCE_EXTRA_DAMAGE);
    return damage >= currentStats->CurrentHP + currentStats->CurrentShield;
}

// Called on the healer, so its power-ups count. The statuses of the one being healed have their
// say later, in UpdateHealth.
float Character::HealOf(const ItemAction& action) {
    float amount = action.Heal();
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.HealMultiplier(this, action, amount); });
    return amount;
}

float Character::ShieldOf(const ItemAction& action) {
    float amount = action.ShieldAmount();
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.ShieldMultiplier(this, action, amount); });
    return amount;
}

void Character::Heal(const ItemAction& action) { Heal(action.user->HealOf(action)); }

void Character::Heal(float healAmount) {
    if (!IsDead) UpdateHealth(healAmount, 1);
}

void Character::Shield(const ItemAction& action) { UpdateShield(action.user->ShieldOf(action), 1); }

void Character::UpdateHealth(float change, float effectiveness) {
    if (IsDead) return;
    auto& stats = *currentStats;
    // Told before the power-up hooks run, so it carries the damage as it came in.
    if (change < 0) LiveScene::Tell(OnPlayerTakesDamage{.playerID = EventID(), .damageAmount = -change});
    if (change > 0) {
        EachStatus([&](StatusEffect& status) { status.OnPreHeal(*this, change); });
        EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnHeal(change, *this); });
        // Counts only what fits: a heal of 20 at 45 of 50 health adds 5.
        TotalHealedDuringBattle += std::min(change, stats.MaxHP() - stats.CurrentHP);
    }
    if (change < 0) EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBeforeTakeDamage(change, *this); });
    // The sign is tested again, so the remaining damage steps are skipped should a hook have
    // brought the change to 0.
    if (change < 0) EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBeforeLoseHealth(change, *this); });
    if (change < 0 && playerState) HasTakenDamageDuringBattle = true;
    // Health stays between 0 and the maximum, but change itself isn't cut: 30 damage at 10 health
    // is passed on below as -30. Reaching 0 doesn't call Kill here; noticing death is left to
    // UpdateStatus.
    stats.CurrentHP = std::clamp(stats.CurrentHP + change, 0.f, stats.MaxHP());
    if (change < 0) {
        EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnTakeDamage(change, *this); });
        OnTakeDamage.Raise(change);
    }
    if (View) View->ShowStatusCounter(change, change > 0, effectiveness, false);
}

void Character::UpdateShield(float change, float effectiveness) {
    if (IsDead) return;
    auto& stats = *currentStats;
    auto tellHit = [&](float amount) {
        LiveScene::Tell(OnShieldTakeDamageEvent{.playerID = EventID(), .damageAmount = amount});
    };
    if (change > 0) {
        EachStatus([&](StatusEffect& status) { status.OnPreShield(*this, change); });
        if (View) View->ShowStatusCounter(change, true, 1, true);
    }
    // A hit the shield can hold calls the hook here; for a larger one UpdateHealth does so with
    // the rest. At shield 5 and a hit of 5 it runs here only, since the rest is 0.
    if (change < 0 && stats.CurrentShield + change >= 0)
        EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBeforeTakeDamage(change, *this); });
    stats.CurrentShield += change;

    // A shield brought to exactly 0 counts as broken, not as damaged.
    if (change < 0 && stats.CurrentShield > 0) {
        React(DeravAnimations::shieldDamage);
        if (View) View->ShowStatusCounter(change, false, 1, true);
        tellHit(-change);
        OnShieldDamage.Raise();
    } else if (change < 0) {
        // Shield 5 and a hit of 8 leave -3, which goes to the health. The shield is set to 0
        // first, so hooks called from UpdateHealth don't see a negative one.
        float beyond = std::exchange(stats.CurrentShield, 0.f);
        tellHit(-beyond);
        UpdateHealth(beyond, effectiveness);
        React(DeravAnimations::breakShield);
        OnBreakShield.Raise(beyond);
    }
    if (change > 0) OnShield.Raise(change);
}

void Character::RemoveShield() {
    // The perk keeps the shield here, but not at the end of a fight, where it is set to 0
    // directly.
    if (currentStats->HasArmoredPerk()) return;
    currentStats->CurrentShield = 0;
}

void Character::Kill() {
    if (IsDead) return;
    StopTask(ItemUseRoutine);
    StopTask(endTurnRequest);
    // Set before the hooks and the event: a Kill from within them returns at once, so OnDie is
    // raised once, and Heal no longer has an effect.
    IsDead = true;
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnDie(*this); });
    UsedItems.clear();
    // Comes last, when the routines are stopped and the queue is empty. Opponents and allies drop
    // this one from their lists in here.
    OnDie.Raise(this);
}
