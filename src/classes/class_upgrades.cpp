/*
 * Ties each listed class to its four fields of ArmoryUpgrades by pointers to members, not by
 * values. One table therefore serves whatever account is at hand: the caller applies a pointer to
 * its own ArmoryUpgrades with .* and reads the number as it is now.
 */
#include "classes/class_upgrades.h"

#include <map>

const ClassUpgrades* ClassUpgrades::Of(PlayerClass playerClass) {
    using All = ArmoryUpgrades;
    // Built on the first call and never changed, so pointers into it stay good afterwards. A row
    // must follow the order of the fields in ClassUpgrades: they share one type, so swapped ones
    // would still compile.
    static const std::map<PlayerClass, ClassUpgrades> upgrades{
        {PlayerClass::WARRIOR,
         {&All::WeaponTierWarriorLevel, &All::WarriorExtraHP, &All::WarriorExtraEnergies, &All::WarriorSkillUpgrade}},
        {PlayerClass::THIEF,
         {&All::WeaponTierThiefLevel, &All::ThiefExtraHP, &All::ThiefExtraEnergies, &All::ThiefSkillUpgrade}},
        {PlayerClass::SORCERER,
         {&All::WeaponTierSorcererLevel, &All::SorcrerExtraHP, &All::SorcererExtraEnergies,
          &All::SorcererSkillUpgrade}},
        {PlayerClass::ALCHEMIST,
         {&All::WeaponTierAlchemistLevel, &All::AlchemistExtraHP, &All::AlchemistExtraEnergies,
          &All::AlchemistSkillUpgrade}},
        {PlayerClass::BERSERKER,
         {&All::WeaponTierBerserkerLevel, &All::BerserkerExtraHP, &All::BerserkerExtraEnergies,
          &All::BerserkerSkillUpgrade}},
        {PlayerClass::BARD,
         {&All::WeaponTierBardLevel, &All::BardExtraHP, &All::BardExtraEnergies, &All::BardSkillUpgrade}},
        {PlayerClass::PALADIN,
         {&All::WeaponTierPaladinLevel, &All::PaladinExtraHP, &All::PaladinExtraEnergies, &All::PaladinSkillUpgrade}},
        {PlayerClass::NECROMANCER,
         {&All::WeaponTierNecromancerLevel, &All::NecromancerExtraHP, &All::NecromancerExtraEnergies,
          &All::NecromancerSkillUpgrade}},
    };
    auto found = upgrades.find(playerClass);
    // PlayerClass::NONE has no row, for instance, so callers must check for null.
    return found == upgrades.end() ? nullptr : &found->second;
}
