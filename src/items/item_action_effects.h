// Custom effects of item actions. They are shared definitions: what one needs to remember while it runs
// lives in the action that carries it.
//
// The combatant calls them in this order: BeforeAction; for each receiver Execute and, with the damage,
// DamageMultiplier; AfterAction. First effect first, but for Execute and AfterAction, which go backwards.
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
    SpriteRef Icon;

    // What automatic turns think of it.
    virtual float OffencePoints() const { return 0; }
    virtual float DefensePoints() const { return 0; }

    // For a holder in battle, or the stats of one elsewhere; either may be none.
    virtual std::string GetDescription(const Character* character, const CharacterStats* characterStats) const;

    virtual void BeforeAction(Character& /*user*/, Item* /*itemInfo*/, ItemAction& /*cloneAction*/) const {}
    virtual void DamageMultiplier(Character& /*receiver*/, Item* /*itemInfo*/, const ItemAction& /*cloneAction*/,
                                  float& /*damage*/) const {}
    virtual void Execute(Character& /*receiver*/, Item* /*itemInfo*/, ItemAction& /*currentAction*/) const {}
    virtual void AfterAction(Character& /*user*/, Item* /*itemInfo*/, ItemAction& /*currentAction*/) const {}
    virtual void NullifyEffect(ItemAction& /*cloneAction*/) const {} // the receiver dodged this action
};
