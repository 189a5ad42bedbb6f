// Power-ups that hand out status effects, or live on those of the foes.
#include <set>

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "engine/numbers.h"
#include "items/inventory.h"
#include "items/item_action.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/bonus_action.h"
#include "perks/statuses/bleeding_status.h"
#include "perks/statuses/dodge_status.h"
#include "perks/statuses/poison_status.h"

namespace {

using Statuses = std::vector<std::shared_ptr<StatusEffect>>;

// Null when no status is of this kind. The list keeps ownership, so the pointer must not be used
// once its entry is erased.
template <class T> T* FirstOf(const Statuses& statuses) {
    for (auto& status : statuses)
        if (auto* found = dynamic_cast<T*>(status.get())) return found;
    return nullptr;
}

// "Strength 3", of as many copies.
std::string NameAndCount(const Statuses& copies) {
    // Only the first entry is named, so a mixed list would be told as that many of the first.
    return copies.empty() ? "" : copies[0]->Name() + " " + NumberText(copies.size());
}

// ---- Given when something happens

class AllTargetsStatusEffectOnStartBattlePowerUp : public BattlePowerUp {
public:
    Statuses statusToApply;

    void AfterBattleStart(Character& character) override {
        // Loops over a copy, because a status taking effect could change the holder's list of
        // targets and break the iteration.
        for (auto* target : std::vector(character.targets)) target->ApplyStatusEffect(statusToApply, &character);
    }
    void OnEndTurn(Character&) override { RemoveIcon(); }

    REFLECT_TYPE(AllTargetsStatusEffectOnStartBattlePowerUp, BattlePowerUp, statusToApply)
};

// Marks only the target that its holder has when the battle starts; without one nothing is given.
// The icon has told its story by the end of the holder's first turn and goes.
class SingleTargetStatusEffectOnStartBattlePowerUp : public BattlePowerUp {
public:
    Statuses statusToApply;

    void OnBattleStart(Character& character) override {
        if (character.Target) character.Target->ApplyStatusEffect(statusToApply, &character);
    }
    void OnEndTurn(Character&) override { RemoveIcon(); }

    REFLECT_TYPE(SingleTargetStatusEffectOnStartBattlePowerUp, BattlePowerUp, statusToApply)
};

// Gives its holder one guarding status at the start and shows an icon for as long as that status
// lasts.
class GuardPowerUp : public BattlePowerUp {
public:
    std::shared_ptr<StatusEffect> guardingStatusEffect;

    void OnBattleStart(Character& character) override {
        character.ApplyStatusEffect({guardingStatusEffect}, &character);
        // The status is looked up on the character after it was applied, by its type, because the
        // end must be heard from the one in the character's list. Listening before applying would
        // find nothing new there.
        for (auto& status : character.currentStats->statusEffects)
            if (status->StatusType() == guardingStatusEffect->StatusType())
                status->OnEffectEnded_EV.Add(this, [this] { RemoveIcon(); });
    }

    REFLECT_TYPE(GuardPowerUp, BattlePowerUp, guardingStatusEffect)

protected:
    TextArguments DescriptionArguments() const override { return {guardingStatusEffect->Duration}; }
};

// Rewards its holder with statuses for every so many items. It counts when an item is enqueued,
// not when its actions land.
class GainStatusEffectPerUseItemPowerUp : public BattlePowerUp {
public:
    Statuses statusEffects;
    int totalItemUsages = 0;

    std::string IconCount() const override { return totalItemUsages > 0 ? NumberText(currentItemUsages) : ""; }
    void OnBattleStart(Character&) override { currentItemUsages = totalItemUsages; }
    void OnItemEnqueued(Item&, Character& character) override {
        // With 3, the count goes 2, 1, 0 and the third item gives the statuses. It is refilled
        // before they are applied, so whatever they set off counts towards the next round.
        if (--currentItemUsages <= 0) {
            currentItemUsages = totalItemUsages;
            character.ApplyStatusEffect(statusEffects, &character);
            Activate();
        }
    }

    REFLECT_TYPE(GainStatusEffectPerUseItemPowerUp, BattlePowerUp, statusEffects, totalItemUsages)

private:
    int currentItemUsages = 0; // still to come
};

// Answers every so many hits with statuses for its holder and debuffs for the holder's current
// target. Either list may be empty.
class StatusEffectOnGetHitPowerUp : public BattlePowerUp {
public:
    Statuses statusToApply; // to its holder
    Statuses DebuffToApply; // to the holder's target
    int totalHits = 0;

    std::string IconCount() const override { return NumberText(totalHits - currentHits); }
    void OnBattleStart(Character&) override { currentHits = 0; }
    void OnTakeDamageByAction(const ItemAction&, Character& character, bool cameFromItem) override {
        // Damage by an action that no item brought does not count as a hit.
        if (!cameFromItem) return;
        // With 3, two hits only move the count and the third sets it back to 0 and answers.
        if (++currentHits >= totalHits) {
            currentHits = 0;
            character.ApplyStatusEffect(statusToApply, &character);
            // The debuffs go to whom the holder is aiming at, who need not be the one that struck.
            // Without a target only the holder's own statuses are given.
            if (character.Target) character.Target->ApplyStatusEffect(DebuffToApply, &character);
            Activate();
        }
    }

    REFLECT_TYPE(StatusEffectOnGetHitPowerUp, BattlePowerUp, statusToApply, DebuffToApply, totalHits)

protected:
    TextArguments DescriptionArguments() const override { return {totalHits, NameAndCount(statusToApply)}; }

private:
    int currentHits = 0;
};

// Loads statuses onto a hit of its holder before it lands, then waits for a number of plain hits.
class StatusEffectOnHitPowerUp : public BattlePowerUp {
public:
    Statuses statusToApply; // carried by the hit after so many others
    int ActionsCooldown = 0;

    // With a cooldown of 2 it shows 3, 2, 1: the added 1 is the loaded hit itself.
    std::string IconCount() const override { return NumberText(ActionsCooldown - totalActions + 1); }
    void OnBattleStart(Character&) override { totalActions = 0; }
    void OnBeforeActionUse(ItemAction& action, Character&) override {
        // Actions without damage and those aimed at the holder are no hits: they neither count nor
        // carry the statuses.
        if (action.Damage() <= 0 || action.self) return;
        // With 2, the first and second hit raise the count and the third carries the statuses and
        // resets it. With 0, each hit carries them.
        if (totalActions < ActionsCooldown) totalActions++;
        else {
            totalActions = 0;
            // The debuffs join the action itself, so this has to happen before it is used; they
            // then reach whomever it reaches.
            for (auto& status : statusToApply) action.debuffs.push_back(status->Init(*status)); // others may change it
            Activate();
        }
    }

    REFLECT_TYPE(StatusEffectOnHitPowerUp, BattlePowerUp, statusToApply, ActionsCooldown)

private:
    int totalActions = 0;
};

// Gives its holder statuses each time so many of the holder's turns have started.
class StatusEffectTurnStartPowerUp : public BattlePowerUp {
public:
    int TurnDelay = 0;
    Statuses statusToAdd;

    std::string IconCount() const override { return TurnDelay > 0 ? NumberText(TurnDelay - currentTurn) : ""; }
    void OnBattleStart(Character&) override { currentTurn = 0; }
    void OnPostStartTurn(Character& character) override {
        // With 2, every second turn gives them. With 0 or 1 each turn does, and with 0 the icon
        // shows no count.
        if (++currentTurn >= TurnDelay) {
            currentTurn = 0;
            character.ApplyStatusEffect(statusToAdd, &character);
            Activate(0.8f);
        }
    }

    REFLECT_TYPE(StatusEffectTurnStartPowerUp, BattlePowerUp, TurnDelay, statusToAdd)

protected:
    TextArguments DescriptionArguments() const override { return {TurnDelay, NameAndCount(statusToAdd)}; }

private:
    int currentTurn = 0;
};

// Without a delay it is there from the start.
class ThornsPowerUp : public StatusEffectTurnStartPowerUp {
public:
    void OnBattleStart(Character& character) override {
        // With no delay the status is given here and again as each turn starts, since the
        // inherited count of 1 already reaches 0. The base call below still has to reset that
        // count.
        if (TurnDelay <= 0) character.ApplyStatusEffect(statusToAdd, &character);
        StatusEffectTurnStartPowerUp::OnBattleStart(character);
    }

    REFLECT_TYPE(ThornsPowerUp, StatusEffectTurnStartPowerUp)
};

// A status for every so many points of shield.
class AegisBloomPowerUp : public BattlePowerUp {
public:
    float shieldCooldown = 1;
    std::shared_ptr<StatusEffect> statusToAdd;

    std::string IconCount() const override { return NumberText(shieldCooldown - currentShield); }
    // Shield may come from anywhere, so the gain is heard through the character's event and not
    // through a hook of the holder's actions.
    void OnBattleStart(Character& character) override { character.OnShield.Add(this, &AegisBloomPowerUp::OnShield); }

    REFLECT_TYPE(AegisBloomPowerUp, BattlePowerUp, shieldCooldown, statusToAdd)

private:
    void OnShield(float amount) {
        currentShield += amount;
        // One large gain can pay for several: at 10 each, 4 saved and 18 gained make 22, which
        // gives two statuses and keeps 2. shieldCooldown must be above 0, or the loop would not
        // end.
        while (currentShield >= shieldCooldown) {
            // Paid before the status is given, so shield gained through that status would meet the
            // right balance.
            currentShield -= shieldCooldown;
            powerUpHost->ApplyStatusEffect({statusToAdd}, powerUpHost);
            Activate();
        }
    }

    float currentShield = 0; // towards the next one
};

// ---- Answers to a status

// Fire sets poison off.
class CombustionPowerUp : public BattlePowerUp {
public:
    float extraPercentOfDamage = 0; // the fraction of the poison that becomes damage

    void OnApplyingStatusEffects(Character&, Character& applyingTo, const StatusEffect& toApply) override {
        // Only a plain burn sets poison off; other fire statuses pass by.
        if (toApply.StatusType() != StatusType::Burn) return;
        auto& statuses = applyingTo.currentStats->statusEffects;
        auto* poison = FirstOf<PoisonStatus>(statuses);
        if (!poison) return;
        // Worked out before the erase, which may destroy the poison that the pointer leads to.
        // With 0.5, a poison of duration 8 becomes 4 damage.
        int damage = Round(extraPercentOfDamage * float(poison->Duration));
        // Compares by identity, so only the poison that was measured leaves the list.
        std::erase_if(statuses, [&](auto& status) { return status.get() == poison; });
        ShowStrike(applyingTo, Element::fire);
        applyingTo.CalculateAndApplyDamage(float(damage), Element::fire, false, false, true);
        AudioSystem::TriggerEvent("Combustion");
        Activate();
    }

    REFLECT_TYPE(CombustionPowerUp, BattlePowerUp, extraPercentOfDamage)
};

// Drains whoever gets a debuff from its holder; once for each kind and action.
class EssenceLeechPowerUp : public BattlePowerUp {
public:
    ItemAction action;

    // A new action starts a new account, so the same foe and kind can be drained again.
    void OnBeforeActionUse(ItemAction&, Character&) override { drained.clear(); }
    void OnApplyingStatusEffects(Character& character, Character& applyingTo, const StatusEffect& toApply) override {
        // Statuses that the holder puts on itself, and those that aren't debuffs, drain nobody.
        if (&applyingTo == &character || !toApply.isDebuff) return;
        // insert reports false for a pair that is already there. Three poisons on one foe drain it
        // once; a poison and a burn drain it twice. The pair is noted before the bonus action
        // lands.
        if (!drained.insert({&applyingTo, toApply.StatusType()}).second) return;
        LandBonusAction(character, action, {&applyingTo}, this);
        // Heals by the action's own damage value, not by the health that the foe really lost.
        character.Heal(action.Damage());
        AudioSystem::TriggerEvent("OnEssenceLeechDamage");
        Activate();
    }

    REFLECT_TYPE(EssenceLeechPowerUp, BattlePowerUp, action)

private:
    std::set<std::pair<const Character*, StatusType>> drained;
};

// A dodged action goes on to its holder's own target.
class CounterAttackPowerUp : public BattlePowerUp {
public:
    // Dodge statuses come and go, so the listener is attached anew whenever statuses have been
    // applied.
    void OnStatusEffectsApplied(Character& character) override {
        for (auto& status : character.currentStats->statusEffects)
            if (auto* dodge = dynamic_cast<DodgeStatus*>(status.get())) {
                // A dodge that was there before would otherwise gain a second listener, and one
                // dodged action would be thrown back twice.
                dodge->OnDodged.RemoveAllOf(this);
                dodge->OnDodged.Add(this, &CounterAttackPowerUp::OnDodged);
            }
    }

    REFLECT_TYPE(CounterAttackPowerUp, BattlePowerUp)

private:
    void OnDodged(Item* itemUsed, const ItemAction& action) {
        if (!powerUpHost->Target) return;
        // The action received is read-only, so a copy is changed. With the holder as its user, the
        // strike counts as the holder's and no longer as that of whoever missed.
        auto thrownBack = action;
        thrownBack.user = powerUpHost;
        powerUpHost->Target->ApplyAction(itemUsed, thrownBack);
        Activate();
    }
};

// ---- While the foes have their turns

// Listens to the foes from the end of its holder's turn to the start of the next one.
class FoesTurnPowerUp : public BattlePowerUp {
public:
    // Stops first, so that two ends of turn without a start between them don't leave double
    // listeners.
    void OnEndTurn(Character& character) override {
        StopListening();
        // The list is copied because the holder's targets may differ by its next turn, and Stop
        // must reach the same foes that Listen did.
        foes = character.targets;
        for (auto* foe : foes) Listen(*foe);
    }
    void OnStartTurn(Character&) override { StopListening(); }

    REFLECT(FoesTurnPowerUp, BattlePowerUp)

protected:
    // Whatever Listen attaches to a foe Stop has to take off again, as StopListening relies on the
    // pair.
    virtual void Listen(Character& foe) = 0;
    virtual void Stop(Character& foe) = 0;

private:
    void StopListening() {
        for (auto* foe : foes) Stop(*foe);
        foes.clear();
    }

    std::vector<Character*> foes;
};

// Whoever leaks pays for each card, and leaks more.
class BloodPactPowerUp : public FoesTurnPowerUp {
public:
    std::shared_ptr<StatusEffect> bleedingStatus;

    void StrengthenStatuses(ItemAction& action) const override {
        // Only an action that already carries bleeding gets one more. It is made anew from the
        // template, which stays as it was for the next action.
        if (FirstOf<BleedingStatus>(action.debuffs)) action.debuffs.push_back(bleedingStatus->Init(*bleedingStatus));
    }

    REFLECT_TYPE(BloodPactPowerUp, FoesTurnPowerUp, bleedingStatus)

protected:
    void Listen(Character& foe) override { foe.OnItemEnqueued.Add(this, &BloodPactPowerUp::OnFoeUsesItem); }
    void Stop(Character& foe) override { foe.OnItemEnqueued.RemoveAllOf(this); }

private:
    void OnFoeUsesItem(Item* item) {
        // The event brings just the item, so whoever pays is found through the item's host.
        auto& foe = *item->Host;
        auto* leak = FirstOf<BleedingStatus>(foe.currentStats->statusEffects);
        if (!leak) return;
        // The price is the current bleeding count: a foe with 3 takes 3 for this card, and the
        // status itself isn't changed here.
        foe.CalculateAndApplyDamage(float(leak->bleedingCount), Element::normal, false, true, true);
        AudioSystem::TriggerEvent("BleedPact");
        Activate();
    }
};

// Who breaks its ice starts to leak.
class ImpalingIciclesPowerUp : public FoesTurnPowerUp {
public:
    std::shared_ptr<StatusEffect> bleedStatusEffect;

    REFLECT_TYPE(ImpalingIciclesPowerUp, FoesTurnPowerUp, bleedStatusEffect)

protected:
    void Listen(Character& foe) override {
        // The ice sits on cards, not on the foe, so each card in the inventory at the end of the
        // holder's turn is listened to.
        for (auto* card : foe.inventory->Items())
            card->OnItemFreezeBroke.Add(this, &ImpalingIciclesPowerUp::OnFreezeBroke);
    }
    void Stop(Character& foe) override {
        for (auto* card : foe.inventory->Items()) card->OnItemFreezeBroke.RemoveAllOf(this);
    }

private:
    void OnFreezeBroke(Item* card) {
        // The bleeding lands on the owner of the thawed card, with this power-up's holder as its
        // source.
        card->Host->ApplyStatusEffect({bleedStatusEffect}, powerUpHost);
        Activate();
    }
};

// Heals its holder by a fixed amount whenever burning hurts a foe between the holder's turns,
// however much that burn took.
class WarmFlamesPowerUp : public FoesTurnPowerUp {
public:
    int healAmount = 0; // each time that a foe is burnt

    REFLECT_TYPE(WarmFlamesPowerUp, FoesTurnPowerUp, healAmount)

protected:
    void Listen(Character& foe) override {
        foe.OnTakeDamageForStatusEffect.Add(this, &WarmFlamesPowerUp::OnTargetTakeDamage);
    }
    void Stop(Character& foe) override { foe.OnTakeDamageForStatusEffect.RemoveAllOf(this); }

private:
    void OnTargetTakeDamage(StatusEffect* status) {
        // The event reports all kinds of status damage, so both strengths of burn are picked out
        // here.
        if (status->StatusType() != StatusType::Burn && status->StatusType() != StatusType::MegaBurn) return;
        powerUpHost->Heal(float(healAmount));
        Activate();
    }
};

// Heals by a share of the next tick of each poison.
class VenomHungryPowerUp : public BattlePowerUp {
public:
    int percentageToComeBackAsHealth = 0; // 50 is half

    void OnEndTurn(Character& character) override {
        for (auto* target : character.targets)
            if (auto* poison = FirstOf<PoisonStatus>(target->currentStats->statusEffects)) {
                // A poison that hasn't ticked since the last turn still has its listener; adding
                // another would heal twice for one tick.
                poison->OnPoisonDamageApplied.RemoveAllOf(this);
                poison->OnPoisonDamageApplied.Add(this, &VenomHungryPowerUp::OnPoisonDamageApplied);
            }
    }

    REFLECT_TYPE(VenomHungryPowerUp, BattlePowerUp, percentageToComeBackAsHealth)

private:
    void OnPoisonDamageApplied(PoisonStatus* poison, int damage) {
        // Listens for one tick only: the next one heals after the holder's next end of turn has
        // attached it again.
        poison->OnPoisonDamageApplied.RemoveAllOf(this);
        // Multiplies before it divides, so whole numbers lose nothing on the way: 25 percent of a
        // tick of 12 is 300 / 100 = 3.
        powerUpHost->UpdateHealth(float(Round(float(damage * percentageToComeBackAsHealth) / 100)), 1);
        AudioSystem::TriggerEvent("OnHeal");
        Activate();
    }
};

// Drinks what its holder's hits make leak.
class BloodLeechPowerUp : public BattlePowerUp {
public:
    void OnStartTurn(Character& character) override {
        // The old foes are released before the new list replaces them, as they could no longer be
        // reached afterwards. Foes that stay are simply attached again.
        for (auto* target : targets) target->OnTakeDamageForStatusEffect.RemoveAllOf(this);
        targets = character.targets;
        for (auto* target : targets)
            target->OnTakeDamageForStatusEffect.Add(this, &BloodLeechPowerUp::OnTargetTakeDamage);
    }

    REFLECT_TYPE(BloodLeechPowerUp, BattlePowerUp)

private:
    void OnTargetTakeDamage(StatusEffect* status) {
        auto* leak = dynamic_cast<BleedingStatus*>(status);
        // The listeners stay on through the foes' turns, so bleeding that hurts outside the
        // holder's own turn has to be turned away here.
        if (!leak || !powerUpHost->isCurrentTurn) return;
        // Heals by the whole bleeding count: a foe that leaks with 4 gives 4.
        powerUpHost->Heal(float(leak->bleedingCount));
        Activate();
    }

    std::vector<Character*> targets;
};

} // namespace
