// Statuses and power-ups written as data, on the fighters of a battle without pictures.
#pragma once

#include "battle/battle_fixture.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "engine/json.h"
#include "items/inventory.h"
#include "items/item_action.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/status_effect.h"

class PerksTest : public BattleTest {
protected:
    // The text names its own kind in "type"; ReadValue turns it into an object behind the pointer,
    // and T is the base through which the caller works with it.
    template <class T> static Shared<T> Read(const char* text) {
        Shared<T> definition;
        ReadValue(Json::parse(text), definition);
        return definition;
    }

    // The live status.
    static std::shared_ptr<StatusEffect> Give(Character& to, const char* status, Character& from) {
        // A clone of the definition is applied. What comes back is the last status held
        // afterwards, or null if none is held: where the new one merged into an older status, that
        // need not be it.
        to.ApplyStatusEffect({Read<StatusEffect>(status)->Clone()}, &from);
        auto& held = to.currentStats->statusEffects;
        return held.empty() ? nullptr : held.back();
    }
    static std::shared_ptr<BattlePowerUp> Give(Character& to, const char* powerUp) {
        auto copy = Copy(*Read<BattlePowerUp>(powerUp));
        // Setup comes before the copy joins the list and OnBattleStart after, so the hook finds
        // its holder already holding it.
        copy->Setup(to);
        to.battlePowerups.push_back(copy);
        copy->OnBattleStart(to);
        return copy;
    }

    static ItemAction Hit(float damage, Element element = Element::normal) {
        ItemAction action;
        action.DamageStat = damage;
        action.element = element;
        action.FromItem = true;
        return action;
    }
    // Health lost by who is hit.
    static float Strike(Character& from, Character& to, const ItemAction& action) {
        // The target stays set after the hit.
        from.SetTarget(&to);
        float before = to.currentStats->CurrentHP;
        from.UseItemAction(from.inventory->Items().at(0), action);
        return before - to.currentStats->CurrentHP;
    }
    static float& Health(Character& who) { return who.currentStats->CurrentHP; }
    static void Strengthen(Character& who, float health) {
        who.currentStats->BaseMaxHp = who.currentStats->CurrentHP = health;
        // Without weak and strong elements, the kind of character has no say in the numbers.
        who.currentStats->weakElements = who.currentStats->strongElements = {};
    }
};
