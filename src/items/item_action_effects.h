// Custom effects of item actions. They are shared definitions: what one needs to remember while it runs
// lives in the action that carries it.
//
// The combatant calls them in this order: BeforeAction; for each receiver Execute; AfterAction. First effect
// first, but for Execute and AfterAction, which go backwards.
#pragma once

#include "core/common_types.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"
#include "items/item_action.h"

class Character;
class CharacterStats;
class EnemyAIBase;
class Item;
class ItemScriptable;

class ItemActionBaseEffect : public Definition {
public:
    REFLECTED(ItemActionBaseEffect)

    LocalizedText Description;
    LocalizedText DescriptionOfOthers; // on the card of a foe or a helper, where "you" would be somebody else
    SpriteRef Icon;

    // What automatic turns think of it.
    virtual float OffencePoints() const { return 0; }
    virtual float DefensePoints() const { return 0; }

    // For a holder in battle, or the stats of one elsewhere; either may be none.
    std::string GetDescription(const Character* character, const CharacterStats* characterStats,
                               bool ofHero = true) const;
    virtual TextArguments Numbers(const Character*, const CharacterStats*) const { return {}; } // in there

    virtual bool WorksWith(const ItemAction& /*action*/) const { return true; } // else it isn't promised under it

    // To each hit of its action, as its user stands now. Asked for as the description, which tells it.
    virtual float ExtraDamage(const Character* /*character*/, const CharacterStats* /*characterStats*/) const {
        return 0;
    }

    virtual void BeforeAction(Character& /*user*/, Item* /*itemInfo*/, ItemAction& /*cloneAction*/) const {}
    virtual void Execute(Character& /*receiver*/, Item* /*itemInfo*/, ItemAction& /*currentAction*/) const {}
    virtual void AfterAction(Character& /*user*/, Item* /*itemInfo*/, ItemAction& /*currentAction*/) const {}
    virtual void NullifyEffect(ItemAction& /*cloneAction*/) const {} // the receiver dodged this action
};

// ---- More damage

// The hero's gold, counted less and less above 1000 coins.
class ItemActionCoinDamageEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionCoinDamageEffect)

    float coinPercent = 0, coinPercentCapped = 0;
    float flatDamage = 0;
    float enemyCoinDamage = 0; // of users without a purse

    float OffencePoints() const override { return 10; }
    float ExtraDamage(const Character* character, const CharacterStats* characterStats) const override;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;

private:
    float CoinDamage(const Character* character, const CharacterStats* characterStats) const;
    int GoldBonus() const;
};

class ItemActionCurrentHPDamageEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionCurrentHPDamageEffect)

    float hpPercent = 0; // 0.1 is a tenth
    int flatDamage = 0;
    LocalizedText damageTypeLocalizedString;

    float OffencePoints() const override { return 7; }
    float ExtraDamage(const Character* character, const CharacterStats* characterStats) const override;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
};

class ItemActionMaxHPDamageEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionMaxHPDamageEffect)

    float hpPercent = 0;

    float OffencePoints() const override { return 5; }
    float ExtraDamage(const Character* character, const CharacterStats* characterStats) const override;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
};

class ItemActionCurrentShieldDamageEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionCurrentShieldDamageEffect)

    float shieldPercent = 0;

    float OffencePoints() const override { return 5; }
    float ExtraDamage(const Character* character, const CharacterStats* characterStats) const override;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
};

// ---- What the damage gives back. Only what is lost from health counts, not what a shield has caught.

class ItemActionGainEffect : public ItemActionBaseEffect {
public:
    REFLECTED(ItemActionGainEffect)

    void BeforeAction(Character& user, Item* itemInfo, ItemAction& cloneAction) const override;
    void AfterAction(Character& user, Item* itemInfo, ItemAction& currentAction) const override;
    void NullifyEffect(ItemAction& cloneAction) const override;

protected:
    virtual void OnDamageDealt(Character& user, Element element, float damage) const = 0;

private:
    class Listener;
};

class ItemActionFlatLifeEffect : public ItemActionGainEffect {
public:
    REFLECTED_TYPE(ItemActionFlatLifeEffect)

    float OffencePoints() const override { return 5; }
    float DefensePoints() const override { return 5; }

protected:
    void OnDamageDealt(Character& user, Element element, float damage) const override;
};

class ItemActionFlatShieldEffect : public ItemActionGainEffect {
public:
    REFLECTED_TYPE(ItemActionFlatShieldEffect)

    float DefensePoints() const override { return 5; }

protected:
    void OnDamageDealt(Character& user, Element element, float damage) const override;
};

class ItemActionLifeStealEffect : public ItemActionGainEffect {
public:
    REFLECTED_TYPE(ItemActionLifeStealEffect)

    float lifeStealDamagePercent = 0; // 50 is half
    std::vector<Element> elementsAffected;

    float OffencePoints() const override { return lifeStealDamagePercent * 0.07f; }
    float DefensePoints() const override { return lifeStealDamagePercent * 0.04f; }
    bool WorksWith(const ItemAction& action) const override;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;

protected:
    void OnDamageDealt(Character& user, Element element, float damage) const override;
};

// ---- Statuses

// The seesaw: from the one stance into the other.
class ItemActionChanceStanceEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionChanceStanceEffect)

    Shared<StatusEffect> AttackStance, DefenceStance;

    float DefensePoints() const override { return 7; }
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

class ItemActionDoublePoisonEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionDoublePoisonEffect)

    float OffencePoints() const override { return 10; }
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

class ItemActionRemovePoisonEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionRemovePoisonEffect)

    float DefensePoints() const override { return 7; }
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

class ItemActionRemoveDebuffEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionRemoveDebuffEffect)

    int totalToRemove = 0;

    float DefensePoints() const override { return 8; }
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

// ---- The rest

// Energies of the colour that went into the item last.
class ItemActionDrawEnergyEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionDrawEnergyEffect)

    int totalEnergies = 0;

    float OffencePoints() const override { return 3; }
    float DefensePoints() const override { return 3; }
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

// Items that were used up for this turn can be used again.
class ItemActionResetItemUsesEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionResetItemUsesEffect)

    std::vector<Shared<ItemScriptable>> noAffectedItems;

    float OffencePoints() const override { return 2; }
    float DefensePoints() const override { return 2; }
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};

class ItemActionSelfDamageEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemActionSelfDamageEffect)

    float hpPercent = 0; // of the maximum

    float OffencePoints() const override { return 5; }
    float DefensePoints() const override { return -5; }
    float DamageTo(const Character& user) const;
    TextArguments Numbers(const Character* character, const CharacterStats* characterStats) const override;
    void AfterAction(Character& user, Item* itemInfo, ItemAction& currentAction) const override;
};

// One of several calls joins the user's side.
class ItemSpawnEnemyEffect : public ItemActionBaseEffect {
public:
    REFLECTED_TYPE(ItemSpawnEnemyEffect)

    std::vector<Shared<EnemyAIBase>> enemiesToSpawn;
    float offencePoints = 0, defensePoints = 0;

    float OffencePoints() const override { return offencePoints; }
    float DefensePoints() const override { return defensePoints; }
    void Execute(Character& receiver, Item* itemInfo, ItemAction& currentAction) const override;
};
