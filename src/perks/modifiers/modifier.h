// Curses: rule changes that a run carries until they are removed. Those for battles hand perks to
// either side; the run map looks for the others by their type.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class Perk;

enum class ModifierType {
    ENEMY_EXPLOTION_ON_KILL = 0,
    ENEMY_DAMAGE_PERCENT = 1,
    ENEMY_REDUCE_DAMAGE = 2,
    ENEMY_NORMAL_RESISTANCE = 3,
    ENEMY_ELEMENTAL_RESISTANCE = 4,
    ENEMY_ENERGIES = 5,
    PLAYER_FATIGUE_ON_START_TURN = 6,
    ENEMY_MAX_HP_PERCENT = 7,
    ENEMY_SHIELD_ON_END_TURN = 8,
    ENEMY_REGEN = 9,
    ENEMY_LIFE_STEAL = 10,
    ENEMY_BERSERKER = 11,
    ENEMY_LAST_STAND = 12,
    ENEMY_FIRST_STRIKE = 13,
    ENEMY_ENRAGE_ON_HIT = 14,
    MAP_FLOOR_DAMAGE = 15,
    MAP_CAMPFIRE_DAMAGE = 16,
    MAP_UNKNOWN = 17,
    ENEMY_CHARGE_ENERIES_ATTACK = 18,
    PLAYER_BURNING_ITEMS = 19
};
REFLECT_ENUM(ModifierType, ENEMY_EXPLOTION_ON_KILL, ENEMY_DAMAGE_PERCENT, ENEMY_REDUCE_DAMAGE, ENEMY_NORMAL_RESISTANCE,
             ENEMY_ELEMENTAL_RESISTANCE, ENEMY_ENERGIES, PLAYER_FATIGUE_ON_START_TURN, ENEMY_MAX_HP_PERCENT,
             ENEMY_SHIELD_ON_END_TURN, ENEMY_REGEN, ENEMY_LIFE_STEAL, ENEMY_BERSERKER, ENEMY_LAST_STAND,
             ENEMY_FIRST_STRIKE, ENEMY_ENRAGE_ON_HIT, MAP_FLOOR_DAMAGE, MAP_CAMPFIRE_DAMAGE, MAP_UNKNOWN,
             ENEMY_CHARGE_ENERIES_ATTACK, PLAYER_BURNING_ITEMS)

class Modifier : public Definition {
public:
    REFLECTED(Modifier)

    int ID = 0; // in saves
    SpriteRef icon;
    Color iconColor; // by what it does
    ModifierType modifierType = ModifierType::ENEMY_EXPLOTION_ON_KILL;
    Rarity rarity = Rarity::COMMON;
    LocalizedText modifierName;

    std::string Name() const { return modifierName.Text(); }
    Color RarityColor() const;
    virtual std::string Description() const = 0;

    // The same curse in its next rarity, or in the one before. None beyond the last.
    Shared<Modifier> Stronger() const { return InRarity(1); }
    Shared<Modifier> Weaker() const { return InRarity(-1); }

    // By the name of its type.
    bool AffectsPlayer() const { return NameOf(modifierType).find("PLAYER") != std::string_view::npos; }
    bool AffectsEnemy() const { return NameOf(modifierType).find("ENEMY") != std::string_view::npos; }

private:
    Shared<Modifier> InRarity(int step) const;
};

class BattleModifier : public Modifier {
public:
    REFLECTED_TYPE(BattleModifier)

    LocalizedText extraDescripcion; // after what its power-ups say
    std::vector<Shared<Perk>> perksToApplyToEnemies;
    std::vector<Shared<Perk>> perksToApplyToAllies; // to the hero's side

    std::string Description() const override;
};

class MapModifier : public Modifier {
public:
    REFLECTED_TYPE(MapModifier)

    LocalizedText description;

    std::string Description() const override { return description.Text(); }
};

class MapModifierFloorDamage : public MapModifier {
public:
    REFLECTED_TYPE(MapModifierFloorDamage)

    int DamagePerFloor = 0; // at each new floor of the tower

    std::string Description() const override { return description.With({DamagePerFloor}).Text(); }
};
