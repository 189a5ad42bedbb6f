/*
 * Registers the data of the classes for reading and tells what the account has reached with each.
 * The perks on offer aren't among the reflected fields, so AfterRead has to gather them once the
 * rest is read. Bought upgrades are found through ClassUpgrades::Of, and a class that has none
 * there gets zeros.
 */
#include "classes/class_scriptable.h"

#include "classes/class_upgrades.h"
#include "classes/skill_definition.h"
#include "core/account.h"
#include "core/class_unlocks.h"
#include "core/condition.h"
#include "core/tutorial_type.h"
#include "cosmetics/skin_item.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"

REFLECTION(ClassLevelStats, void, perksToAdd)
REFLECTION(ClassStartingDeck, void, startingEnergies)
REFLECTION(LevelUpEnergiesWeight, void, energyType, weight)
REFLECTION_TYPE(ClassScriptable, Definition, ShowsInBestiary, StepsToUnlockClass, playerDeravSkinSelection, Class,
                howToUnlockClassStepMessages, localizedClassName, baseStats, StatsPerLevel, StatsPerAbsorbLevel,
                LevelThresholds, LevelUpEnergyWeights, startingInventory, startingBackpack, startingPerks, rightItemID,
                leftItemID, classSelectionIcon, classShopIcon, allPosibleStartingDecks, allPosibleStartingPerks,
                skinVariation, bestiaryOrder, _skill, tutorialType)

ClassScriptable::ClassScriptable()
    : startingInventory(std::make_shared<ItemData>()), startingBackpack(std::make_shared<ItemData>()),
      tutorialType(TutorialType::None) {}

void ClassScriptable::AfterRead() {
    allPosiblePerks = Definitions::Folder<Perk>("Perks");
    std::erase_if(allPosiblePerks, [this](auto& perk) { return !perk->IsOfferedTo(Class); });
}

Shared<SkillDefinition> ClassScriptable::GetCurrentSkill(int level) const {
    // A level beyond the list gets the last skill: with three of them, level 5 becomes index 2.
    // The inner max keeps the upper bound from falling below the lower one when the list is empty;
    // at() then throws.
    return _skill.at(size_t(std::clamp(level, 0, std::max(0, int(_skill.size()) - 1))));
}

bool ClassScriptable::IsUnlocked() const {
    if (Class == PlayerClass::WARRIOR) return true;
    // A class without a flag counts as locked, the same as one whose flag is false.
    auto* flag = ClassUnlockFlag(Account(), Class);
    return flag && *flag;
}

int ClassScriptable::WeaponTierLevel() const {
    auto* upgrades = ClassUpgrades::Of(Class);
    return upgrades ? Account().ArmoryUpgrades.*upgrades->weaponTier : 0;
}

int ClassScriptable::SkillLevel() const {
    auto* upgrades = ClassUpgrades::Of(Class);
    return upgrades ? Account().ArmoryUpgrades.*upgrades->skillLevel : 0;
}

float ClassScriptable::TotalMaxHPWithUpgrades() const {
    auto* upgrades = ClassUpgrades::Of(Class);
    // Without an entry the answer is 0, not the base health.
    return upgrades ? baseStats.MaxHP() + float(Account().ArmoryUpgrades.*upgrades->extraHP) : 0;
}
