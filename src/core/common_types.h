// Enumerations that all of the game shares. Their numbers are part of every save.
#pragma once

#include "engine/reflect.h"

enum class PlayerClass {
    WARRIOR = 0,
    THIEF = 1,
    SORCERER = 2,
    ALCHEMIST = 3,
    WARRIOR_TUTORIAL = 4,
    NONE = 5,
    BERSERKER = 6,
    BARD = 7,
    PALADIN = 8,
    NECROMANCER = 9,
    COUNT = 10
};
REFLECT_ENUM(PlayerClass, WARRIOR, THIEF, SORCERER, ALCHEMIST, WARRIOR_TUTORIAL, NONE, BERSERKER, BARD, PALADIN,
             NECROMANCER, COUNT)

// White fits every slot.
enum class EnergyType { RedEnergy, GreenEnergy, BlueEnergy, WhiteEnergy, None };
REFLECT_ENUM(EnergyType, RedEnergy, GreenEnergy, BlueEnergy, WhiteEnergy, None)
// Data files may write a deck as "RRGB".
void ReadCustom(const Json& json, std::vector<EnergyType>& deck, JsonForm form);

// Elements of damage.
enum class Element { fire, thunder, ice, earth, normal, NONE };
REFLECT_ENUM(Element, fire, thunder, ice, earth, normal, NONE)

enum class Rarity { COMMON, UNCOMMON, RARE, EPIC, LEGENDARY };
REFLECT_ENUM(Rarity, COMMON, UNCOMMON, RARE, EPIC, LEGENDARY)
