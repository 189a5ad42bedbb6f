// Power-ups that take part in battles. Each combatant has copies of its own for one battle, where
// counters and subscriptions live. A hook runs on all of them, the highest TriggerOrderNumber first.
#pragma once

#include "engine/event.h"
#include "engine/object.h"
#include "perks/powerups/power_up.h"

class Character;
class CharacterUIView;
class Item;
class ItemAction;
class PowerUpInfoUI;
class PowerUpStatusIcon;
class StatusEffect;

// Whatever shows its picture beside a combatant, when it has one.
class IPowerUpBattleIcon : public Referable {
public:
    virtual ~IPowerUpBattleIcon() = default;

    virtual const PowerUp& AsPowerUp() const = 0;
    PowerUpStatusIcon* CurrentStatusIconInstance() const { return currentStatusIconInstance.Get(); }
    PowerUpInfoUI* InfoUIToUse() const { return infoUIToUse.Get(); } // the panel that explains it
    virtual std::string IconCount() const { return ""; }             // what the icon counts
    virtual Element IconElement() const { return Element::NONE; }    // and of which element

    virtual void OnIconCreation(Character& character);
    virtual void OnBattleEnd(Character& character); // only for who is left standing; may come twice

protected:
    void Activate(float delay = 0, bool loop = false) const; // the icon shows that the power-up acts
    void RemoveIcon();                                       // it has nothing more to tell
    virtual PowerUpInfoUI* InfoPanel(CharacterUIView& view) const;

private:
    Ref<PowerUpStatusIcon> currentStatusIconInstance;
    Ref<PowerUpInfoUI> infoUIToUse;
};

class BattlePowerUp : public PowerUp, public IPowerUpBattleIcon {
public:
    REFLECTED(BattlePowerUp)

    int TriggerOrderNumber = 0;
    Character* powerUpHost = nullptr; // in battle

    PowerUpType type() const override { return PowerUpType::BATTLE; }
    const PowerUp& AsPowerUp() const override { return *this; }
    void Setup(Character& character) { powerUpHost = &character; }

    // What an item action of the holder comes to. Tooltips ask as well, without a character outside battles.
    virtual void ShieldMultiplier(Character*, const ItemAction&, float& /*shield*/) const {}
    virtual void HealMultiplier(Character*, const ItemAction&, float& /*heal*/) const {}
    virtual void DamageMultiplier(Character*, const ItemAction&, float& /*damage*/) const {}
    virtual void StrengthenStatuses(ItemAction&) const {}

    virtual void OnBattleStart(Character&) {}
    virtual void AfterBattleStart(Character&) {} // once everybody has started

    virtual void OnApplyingStatusEffects(Character&, Character& /*applyingTo*/, const StatusEffect& /*toApply*/) {}
    virtual void OnStatusEffectsApplied(Character&) {} // to the holder

    virtual void OnPreStartTurn(Character&) {}
    virtual void OnStartTurn(Character&) {}
    virtual void OnStartTurnPostEffects(Character&) {} // after the statuses had theirs
    virtual void OnPostStartTurn(Character&) {}
    virtual void OnEndTurn(Character&) {}

    virtual void OnEnergyUse(Character&, Item&) {}
    virtual void OnItemEnqueued(Item&, Character&) {}
    virtual void OnItemUse(Item&, Character&) {}
    virtual void OnBeforeActionUse(ItemAction& action, Character&) { StrengthenStatuses(action); }
    virtual void AfterAction(ItemAction&, Character&) {}

    // What the holder receives. Losses are negative.
    virtual void OnBeforeDamageByAction(Character&, const ItemAction&, float& /*damage*/, bool /*cameFromItem*/) {}
    virtual void OnTakeDamageByAction(const ItemAction&, Character&, bool /*cameFromItem*/) {}
    virtual void OnBeforeTakeDamage(float& /*damage*/, Character&) {}
    virtual void OnBeforeLoseHealth(float& /*damage*/, Character&) {} // then, of what no shield has stopped
    virtual void OnTakeDamage(float /*damage*/, Character&) {}
    virtual void OnHeal(float /*heal*/, Character&) {}
    virtual void OnDie(Character&) {}
    virtual void OnResurrect(Character&) {}
};

// Also rewrites each item action of its holder, before all else.
class ItemPowerUp : public BattlePowerUp {
public:
    REFLECTED(ItemPowerUp)

    PowerUpType type() const override { return PowerUpType::ITEM; }
    virtual void ModificateItemAction(ItemAction&) const {}
};

// A stat power-up that shows an icon in battle.
class EnergizedStatPowerUp : public StatPowerUp, public IPowerUpBattleIcon {
public:
    REFLECTED_TYPE(EnergizedStatPowerUp)
    const PowerUp& AsPowerUp() const override { return *this; }
    std::string Description() const override { return PowerUp::Description(); }

protected:
    TextArguments DescriptionArguments() const override { return {ExtraEnergies}; }
};
