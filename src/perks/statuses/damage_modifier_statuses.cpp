// Statuses that change what their bearer deals, takes, heals or shields.
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "items/item.h"
#include "items/item_action.h"
#include "perks/statuses/status_effect.h"

namespace {

using Kind = StatusType;

// Rounds the share and not the sum: a quarter of 9 is 2.25, so 2 is added and 9 becomes 11.
float Share(float amount, float fraction) { return float(Round(amount * fraction)); }

// Strikes back after a hit, at the foe whose turn it is. The number of thorns sets the damage, and
// the duration runs down by itself at the start of the bearer's turns.
class ThornStatus : public StatusEffect {
public:
    int totalThorns = 0; // returned for each hit

    Kind StatusType() const override { return Kind::Thorn; }
    std::string IconCount() const override { return totalThorns > 1 ? NumberText(totalThorns) : ""; }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>&, Character*) override {
        // A further application adds exactly one thorn, whatever the arriving status holds: 3
        // become 4.
        totalThorns++;
        CurrentStacks++;
        return shared_from_this();
    }
    void OnPostDamageTaken(Character& character) override {
        auto& foes = character.targets;
        // The hook does not say who struck, so the attacker is taken to be the foe on turn. When
        // no foe is, as with damage during the bearer's own turn, nothing is returned.
        auto attacker = std::find_if(foes.begin(), foes.end(), [](auto* foe) { return foe->isCurrentTurn; });
        if (attacker == foes.end()) return;
        if (character.View) Object::TryInstantiate("Effects/Thorns", &character.View->GetObject());
        (*attacker)->TakeDamageByStatusEffect(*this, totalThorns, Element::normal, false, false);
        AudioSystem::TriggerEvent("OnThornDamage");
    }
    void OnStartTurn(Character&) override { Duration--; }

    REFLECT_TYPE(ThornStatus, StatusEffect, totalThorns)

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(totalThorns, efficency)};
    }
    TextArguments TooltipArguments() const override { return {totalThorns}; }
};

class StrengthStatus : public StatusEffect {
public:
    Kind StatusType() const override { return Kind::Strength; }
    std::string IconCount() const override { return NumberText(CurrentStacks); }
    // A flat bonus, independent of the size of the hit: 3 stacks turn 6 into 9. The statuses that
    // add a fraction use OnDamageMultiplier instead.
    void OnAddDamage(const Character&, const ItemAction&, float& damage) const override {
        damage += float(CurrentStacks);
    }

    REFLECT_TYPE(StrengthStatus, StatusEffect)

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(CurrentStacks, efficency)};
    }
    TextArguments TooltipArguments() const override { return {CurrentStacks}; }
};

class WeakenStatus : public StatusEffect {
public:
    float reducedRegenAndShieldPercent = 0, extraDamage = 0; // as fractions

    Kind StatusType() const override { return Kind::Weaken; }
    // The two fractions work apart: extraDamage of 0.5 turns 8 damage into 12, while a reduction
    // of 0.25 leaves 6 of 8 healing or shield.
    void OnPreTakeDamage(Character&, Element, float& damage) override { damage += Share(damage, extraDamage); }
    void OnPreHeal(Character&, float& heal) override { heal -= Share(heal, reducedRegenAndShieldPercent); }
    void OnPreShield(Character&, float& shield) override { shield -= Share(shield, reducedRegenAndShieldPercent); }
    void OnEndTurn(Character&) override { Duration--; }

    REFLECT_TYPE(WeakenStatus, StatusEffect, reducedRegenAndShieldPercent, extraDamage)

protected:
    TextArguments TooltipArguments() const override {
        return {Round(extraDamage * 100), Round(reducedRegenAndShieldPercent * 100), Duration};
    }
};

// Raises the bearer's damage until it is given away: being hurt, or applying an action that deals
// damage, sets the duration to 0. No turn hook here counts it down.
class CamouflageStatus : public StatusEffect {
public:
    float extraDamage = 0; // as a fraction

    Kind StatusType() const override { return Kind::Camouflage; }
    void Apply(Character& ownCharacter, Character& from) override {
        // Without this subscription damage to the bearer would not end the status.
        HideIn(ownCharacter);
        StatusEffect::Apply(ownCharacter, from);
    }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override {
        // The arriving status must listen to the same character too, so that a hit ends it just as
        // it ends the live one. Nobody is hidden before Apply has run, hence the test.
        if (hidden) static_cast<CamouflageStatus&>(*currentState).HideIn(*hidden);
        return StatusEffect::IncreaseStatus(currentState, from);
    }
    void OnDamageMultiplier(const Character&, const ItemAction&, float& damage) const override {
        damage += Share(damage, extraDamage);
    }
    void OnApplyActionToTarget(Character&, const ItemAction& action) override {
        // Actions without damage, such as a pure heal, leave the bearer hidden.
        if (action.Damage() > 0) Duration = 0;
    }

    REFLECT_TYPE(CamouflageStatus, StatusEffect, extraDamage)

protected:
    TextArguments TooltipArguments() const override { return {Round(extraDamage * 100)}; }

private:
    void HideIn(Character& character) {
        hidden = &character;
        character.OnTakeDamage.Add(this, &CamouflageStatus::OnTakeDamage);
    }
    // The amount is ignored: whatever raises the event ends the camouflage.
    void OnTakeDamage(float) { Duration = 0; }

    Ref<Character> hidden;
};

class HealthRegenStatus : public StatusEffect {
public:
    int heal = 0; // at each start of a turn

    Kind StatusType() const override { return Kind::HealRegen; }
    std::string IconCount() const override { return "+" + NumberText(heal); }
    int AmountOfOne() const override { return heal; }
    // A merged status has one duration for its whole heal, so only equal ones may join. Heals of 3
    // and 4 with 2 turns left each become one of 7; with 2 and 3 turns left they stay apart.
    bool CanStackWith(const StatusEffect& statusToStack) const override { return statusToStack.Duration == Duration; }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character*) override {
        heal += static_cast<const HealthRegenStatus&>(*currentState).heal;
        CurrentStacks++;
        return shared_from_this();
    }
    void OnStartTurn(Character& character) override {
        // Comes before the check for life, so time runs off for a fallen bearer as well, though
        // without healing.
        Duration--;
        if (!character.IsAlive()) return;
        character.UpdateHealth(float(heal), 1);
        // The perk gives the full heal again as shield: a heal of 5 also brings 5 shield.
        if (character.currentStats->HasAegisBloomPerk()) character.UpdateShield(float(heal), 1);
        AudioSystem::TriggerEvent("OnHealRegenHeal");
    }

    REFLECT_TYPE(HealthRegenStatus, StatusEffect, heal)

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(heal, efficency), Duration};
    }
    TextArguments TooltipArguments() const override { return {heal, Duration}; }
};

// Cuts both ways with one fraction: at 0.5, a hit of 10 counts as 15, whether the bearer deals or
// takes it. Nothing in this class counts the duration down.
class MamothAttackStanceStatus : public StatusEffect {
public:
    float extraDamage = 0; // dealt and taken, as a fraction

    Kind StatusType() const override { return Kind::MamothAttackStance; }
    void OnPreTakeDamage(Character&, Element, float& damage) override { damage += Share(damage, extraDamage); }
    void OnDamageMultiplier(const Character&, const ItemAction&, float& damage) const override {
        damage += Share(damage, extraDamage);
    }

    REFLECT_TYPE(MamothAttackStanceStatus, StatusEffect, extraDamage)

protected:
    TextArguments DescriptionArguments(const std::string&) const override { return {extraDamage * 100}; }
    TextArguments TooltipArguments() const override { return {Round(extraDamage * 100)}; }
};

class MamothDefenceStanceStatus : public StatusEffect {
public:
    int shieldByEnergy = 0;        // for each slot of a card that was filled
    float percentDamageReduce = 0; // as a fraction

    Kind StatusType() const override { return Kind::MamothDefenceStance; }
    void OnPreTakeDamage(Character&, Element, float& damage) override {
        // The floor matters for fractions above 1: at 1.5, a hit of 10 would otherwise become -5.
        damage = std::max(0.f, damage - Share(damage, percentDamageReduce));
    }
    void OnItemEnqueued(Character& character, Item& item) override {
        // Goes by the number of entries in the cost, not by what they are: 3 slots at 2 shield
        // each give 6.
        character.UpdateShield(float(shieldByEnergy * int(item.currentCost.size())), 1);
    }

    REFLECT_TYPE(MamothDefenceStanceStatus, StatusEffect, shieldByEnergy, percentDamageReduce)

protected:
    TextArguments DescriptionArguments(const std::string&) const override {
        return {percentDamageReduce * 100, shieldByEnergy};
    }
    TextArguments TooltipArguments() const override { return {Round(percentDamageReduce * 100), shieldByEnergy}; }
};

// Comes when a battle drags on.
class FatigueStatus : public StatusEffect {
public:
    int FatigueDamage = 0; // no shield helps

    Kind StatusType() const override { return Kind::Fatigue; }
    std::string IconCount() const override { return NumberText(FatigueDamage); }
    void Apply(Character&, Character&) override {}
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character*) override {
        auto& newcomer = static_cast<FatigueStatus&>(*currentState);
        // Duration serves as the counter of the growing damage, not as time left: a live status at
        // 3 gives the newcomer 4 for both. The newcomer's own numbers are overwritten.
        newcomer.Duration = newcomer.FatigueDamage = Duration + 1;
        newcomer.CurrentStacks = CurrentStacks + 1;
        // Returns the newcomer, where thorns and regeneration return themselves; that is why the
        // stacks had to be carried over to it.
        return currentState;
    }
    void OnStartTurn(Character& character) override {
        // Reads the damage and leaves Duration alone, as a countdown here would undo the growth.
        character.TakeDamageByStatusEffect(*this, FatigueDamage, Element::normal, false, true);
    }

    REFLECT_TYPE(FatigueStatus, StatusEffect, FatigueDamage)

protected:
    TextArguments DescriptionArguments(const std::string&) const override { return {CurrentStacks}; }
    TextArguments TooltipArguments() const override { return {FatigueDamage}; }
};

} // namespace
