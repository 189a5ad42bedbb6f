/*
 * Defines the bard's songs, statuses that act once when applied and then go on shaping the
 * character who has them. Each Apply does its song's own work first and then calls
 * BardSongStatus::Apply. Between times the hooks for damage, healing, actions and turn starts add
 * the lasting part. Fractions pass through Share, which rounds to whole points, and Numbers gives
 * the same values for display, with fractions as percentages. Effects on foes go through
 * ForEachTarget, which copes with deaths on the way.
 */
#include "perks/statuses/bard_song_status.h"

#include "battle/combatants/character.h"
#include "items/item_action.h"
#include "items/item_action_effects.h"

REFLECTION(BardSongStatus, StatusEffect, songCost)

namespace {

using Kind = StatusType;
using Statuses = std::vector<std::shared_ptr<StatusEffect>>;

// Rounds the share, not the total: a fraction of 0.1 gives 3 of 30, and a very small amount may
// give 0.
float Share(float amount, float fraction) { return float(Round(amount * fraction)); }
float Percent(float fraction) { return Share(100, fraction); }

std::string WhiteEnergies(int drawn) { // each turn; none isn't told
    return drawn > 0 ? LocalizedText{"StatusEffects", "BardSong_white", {drawn}}.Text() : "";
}

// Those who fall meanwhile leave the list.
template <class Do> void ForEachTarget(Character& character, Do apply) {
    // Walks a copy, so a foe that leaves the real list doesn't upset the loop. The copy still
    // holds it, hence the check for the dead at each step.
    auto targets = character.targets;
    for (auto target = targets.rbegin(); target != targets.rend(); ++target)
        if (!(*target)->IsDead) apply(**target);
}

// Hurts all foes once, then strengthens its owner's actions of the normal element.
class BardSongOfValorStatus : public BardSongStatus {
public:
    int damage = 0;
    float percentDamage = 0; // as fractions, in all songs

    Kind StatusType() const override { return Kind::BardSongOfValor; }
    void Apply(Character& ownCharacter, Character& from) override {
        ForEachTarget(ownCharacter, [&](Character& target) {
            target.TakeDamageByStatusEffect(*this, damage, Element::normal, false, false);
        });
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnDamageMultiplier(const Character&, const ItemAction& action, float& amount) const override {
        // The share is taken of the amount as it stands, so it builds on earlier bonuses: 20 with
        // 0.25 becomes 25.
        if (action.element == Element::normal) amount += Share(amount, percentDamage);
    }

    std::vector<float> Numbers() const override { return {float(damage), Percent(percentDamage)}; }

    REFLECT_TYPE(BardSongOfValorStatus, BardSongStatus, damage, percentDamage)
};

// Heals and cleanses its owner's side once, and makes later healing of the owner stronger.
class BardHealingMelodyStatus : public BardSongStatus {
public:
    int heal = 0;
    int totalDebuffToRemove = 0;
    float percentHealing = 0;

    Kind StatusType() const override { return Kind::BardHealingMelody; }
    void Apply(Character& ownCharacter, Character& from) override {
        // Allies is copied before the owner is put in front, so the character's own list stays as
        // it is.
        auto healed = ownCharacter.Allies;
        healed.insert(healed.begin(), &ownCharacter);
        for (auto* character : healed) {
            character->Heal(float(heal));
            // Each round removes one random debuff, so 2 takes up to two from each character.
            for (int i = 0; i < totalDebuffToRemove; i++) character->RemoveRandomDebuff();
        }
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnPreHeal(Character&, float& amount) override { amount += Share(amount, percentHealing); }

    std::vector<float> Numbers() const override {
        // With heal 10 and 0.2 this tells 10 + 2 = 12, the value for the owner.
        float healed = float(heal) + Share(float(heal), percentHealing); // the song is heard already when it heals
        return {healed, float(totalDebuffToRemove), Percent(percentHealing)};
    }

    REFLECT_TYPE(BardHealingMelodyStatus, BardSongStatus, heal, totalDebuffToRemove, percentHealing)
};

// Renews dodging at each turn start and takes buffs from the foes once, when it is applied.
class BardSerenadeOfPeaceStatus : public BardSongStatus {
public:
    Statuses dodgeEffects;
    int totalWhiteEnergiesToDraw = 0;
    int statusToRemove = 0;

    Kind StatusType() const override { return Kind::BardSerenadeOfPeace; }
    void Apply(Character& ownCharacter, Character& from) override {
        // Given at once too, because the first OnStartTurn comes only with the owner's next turn,
        // after the foes may have acted.
        ownCharacter.ApplyStatusEffect(dodgeEffects, &ownCharacter);
        ForEachTarget(ownCharacter, [&](Character& target) {
            for (int i = 0; i < statusToRemove; i++) target.RemoveRandomBuff();
        });
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnStartTurn(Character& character) override {
        character.ApplyStatusEffect(dodgeEffects, &character);
        for (int i = 0; i < totalWhiteEnergiesToDraw; i++) character.Draw(EnergyType::WhiteEnergy, false);
    }

    std::vector<float> Numbers() const override {
        return {float(dodgeEffects.size()), float(totalWhiteEnergiesToDraw), float(statusToRemove)};
    }

    REFLECT_TYPE(BardSerenadeOfPeaceStatus, BardSongStatus, dodgeEffects, totalWhiteEnergiesToDraw, statusToRemove)

protected:
    TextArguments TooltipArguments() const override {
        // The energies go in as a finished phrase, empty for none, so the tooltip leaves them out
        // instead of telling a 0.
        return {dodgeEffects.size(), WhiteEnergies(totalWhiteEnergiesToDraw), statusToRemove, Duration};
    }
};

// Strikes all foes with several elements and statuses at once, then strengthens its owner's
// elemental actions.
class BardSymphonyOfTheElementsStatus : public BardSongStatus {
public:
    int damage = 0; // of each element
    std::vector<Element> damageElements;
    float percentElementalDamage = 0;
    Statuses statusEffectsToApply;

    Kind StatusType() const override { return Kind::BardSymphonyOfTheElements; }
    void Apply(Character& ownCharacter, Character& from) override {
        ForEachTarget(ownCharacter, [&](Character& target) {
            // The damage is dealt once per listed element: 5 with three elements makes three
            // strikes of 5, and not one of 15.
            for (auto element : damageElements) target.TakeDamageByStatusEffect(*this, damage, element, false, false);
            target.ApplyStatusEffect(statusEffectsToApply, &ownCharacter);
        });
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnDamageMultiplier(const Character&, const ItemAction& action, float& amount) const override {
        if (action.element != Element::normal) amount += Share(amount, percentElementalDamage);
    }

    std::vector<float> Numbers() const override { // as many of each of three kinds
        // Whole division: 6 statuses are told as 2 of each kind. The list must hold the three
        // kinds in equal number for that to be right.
        return {float(statusEffectsToApply.size() / 3), Percent(percentElementalDamage), float(damage)};
    }

    REFLECT_TYPE(BardSymphonyOfTheElementsStatus, BardSongStatus, damage, damageElements, percentElementalDamage,
                 statusEffectsToApply)
};

// Shields one side once and weakens the damage that its owner takes while it lasts.
class BardHarmonyOfProtectionStatus : public BardSongStatus {
public:
    float Shield = 0;
    float damageReducePercent = 0;

    Kind StatusType() const override { return Kind::BardHarmonyOfProtection; }
    void Apply(Character& ownCharacter, Character& from) override {
        // The shield goes to the giver and the giver's allies, while the lasting reduction belongs
        // to whoever has the status.
        auto shielded = from.Allies;
        shielded.insert(shielded.begin(), &from);
        for (auto* character : shielded) character->UpdateShield(Shield, 1);
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnPreTakeDamage(Character&, Element, float& damage) override {
        // With 0.25, 20 damage becomes 15. The floor of 0 keeps a fraction above 1 from turning
        // damage into healing.
        damage = std::max(0.f, damage - Share(damage, damageReducePercent));
    }

    std::vector<float> Numbers() const override { return {Shield, Percent(damageReducePercent)}; }

    REFLECT_TYPE(BardHarmonyOfProtectionStatus, BardSongStatus, Shield, damageReducePercent)
};

// Makes all foes bleed at once, then adds life steal and normal damage to its owner's actions.
class BardVampireBalladStatus : public BardSongStatus {
public:
    Statuses bleedToApply;
    std::vector<Shared<ItemActionBaseEffect>> lifeStealEffect;
    float percentDamage = 0;

    Kind StatusType() const override { return Kind::BardVampireBallad; }
    void Apply(Character& ownCharacter, Character& from) override {
        ForEachTarget(ownCharacter, [&](Character& target) { target.ApplyStatusEffect(bleedToApply, &ownCharacter); });
        BardSongStatus::Apply(ownCharacter, from);
    }
    void ModificateItemAction(ItemAction& action) const override {
        // Appended behind the action's own effects, which stay in place. The effect objects are
        // shared between actions, not copied.
        action.CustomEffects.insert(action.CustomEffects.end(), lifeStealEffect.begin(), lifeStealEffect.end());
    }
    void OnDamageMultiplier(const Character&, const ItemAction& action, float& amount) const override {
        if (action.element == Element::normal) amount += Share(amount, percentDamage);
    }

    std::vector<float> Numbers() const override {
        // Only the first effect is told. An empty list, or a first effect of another kind, gives
        // 0.
        auto* steal = lifeStealEffect.empty()
                          ? nullptr
                          : dynamic_cast<const ItemActionLifeStealEffect*>(lifeStealEffect.front().get());
        return {float(bleedToApply.size()), Percent(percentDamage), steal ? float(steal->lifeStealDamagePercent) : 0};
    }

    REFLECT_TYPE(BardVampireBalladStatus, BardSongStatus, bleedToApply, lifeStealEffect, percentDamage)
};

// Speeds up its owner and slows the foes once, and draws extra energies at each turn start.
class BardFrenziedRhythmStatus : public BardSongStatus {
public:
    Statuses hasteToGain, slowToApply;
    int totalWhiteEnergiesToDraw = 0;

    Kind StatusType() const override { return Kind::BardFrenziedRhythm; }
    void Apply(Character& ownCharacter, Character& from) override {
        ownCharacter.ApplyStatusEffect(hasteToGain, &ownCharacter);
        // The slowing counts as coming from the giver of the song, while the haste above has its
        // owner as source.
        ForEachTarget(ownCharacter, [&](Character& target) { target.ApplyStatusEffect(slowToApply, &from); });
        BardSongStatus::Apply(ownCharacter, from);
    }
    void OnStartTurn(Character& character) override {
        for (int i = 0; i < totalWhiteEnergiesToDraw; i++) character.Draw(EnergyType::WhiteEnergy, false);
    }

    std::vector<float> Numbers() const override {
        return {float(hasteToGain.size()), float(slowToApply.size()), float(totalWhiteEnergiesToDraw)};
    }

    REFLECT_TYPE(BardFrenziedRhythmStatus, BardSongStatus, hasteToGain, slowToApply, totalWhiteEnergiesToDraw)

protected:
    TextArguments TooltipArguments() const override {
        return {hasteToGain.size(), slowToApply.size(), WhiteEnergies(totalWhiteEnergiesToDraw), Duration};
    }
};

} // namespace
