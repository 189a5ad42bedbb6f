#include "classes/class_scriptable.h"

#include "city/steps_to_unlock.h"
#include "classes/skill_definition.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"

REFLECTION(ClassLevelStats, void, perksToAdd)
REFLECTION(ClassStartingDeck, void, startingEnergies)
REFLECTION(LevelUpEnergiesWeight, void, energyType, weight)
REFLECTION_TYPE(ClassScriptable, Definition, ShowsInBestiary, StepsToUnlockClass, playerDeravSkinSelection, Class,
                howToUnlockClassStepMessages, localizedClassName, baseStats, allPosiblePerks, StatsPerLevel,
                StatsPerAbsorbLevel, LevelThresholds, LevelUpEnergyWeights, startingInventory, startingBackpack,
                startingPerks, rightItemID, leftItemID, classSelectionIcon, classShopIcon, allPosibleStartingDecks,
                allPosibleStartingPerks, bestiaryOrder, _skill, tutorialType)

namespace {

// Where the account keeps what was reached with a class.
struct ClassProgress {
    bool GameState::* unlocked; // none: from the start
    int ArmoryUpgrades::* weaponTier;
    int ArmoryUpgrades::* extraHP;
};
const std::map<PlayerClass, ClassProgress> progressOfClasses{
    {PlayerClass::WARRIOR, {nullptr, &ArmoryUpgrades::WeaponTierWarriorLevel, &ArmoryUpgrades::WarriorExtraHP}},
    {PlayerClass::THIEF,
     {&GameState::thiefUnlocked, &ArmoryUpgrades::WeaponTierThiefLevel, &ArmoryUpgrades::ThiefExtraHP}},
    {PlayerClass::SORCERER,
     {&GameState::sorcererUnlocked, &ArmoryUpgrades::WeaponTierSorcererLevel, &ArmoryUpgrades::SorcrerExtraHP}},
    {PlayerClass::ALCHEMIST,
     {&GameState::alchemistUnlocked, &ArmoryUpgrades::WeaponTierAlchemistLevel, &ArmoryUpgrades::AlchemistExtraHP}},
    {PlayerClass::BERSERKER,
     {&GameState::berserkerUnlocked, &ArmoryUpgrades::WeaponTierBerserkerLevel, &ArmoryUpgrades::BerserkerExtraHP}},
    {PlayerClass::BARD, {&GameState::bardUnlocked, &ArmoryUpgrades::WeaponTierBardLevel, &ArmoryUpgrades::BardExtraHP}},
    {PlayerClass::PALADIN,
     {&GameState::PaladinUnlocked, &ArmoryUpgrades::WeaponTierPaladinLevel, &ArmoryUpgrades::PaladinExtraHP}},
    {PlayerClass::NECROMANCER,
     {&GameState::NecromancerUnlocked, &ArmoryUpgrades::WeaponTierNecromancerLevel,
      &ArmoryUpgrades::NecromancerExtraHP}},
};

const ClassProgress* Progress(PlayerClass playerClass) {
    auto found = progressOfClasses.find(playerClass);
    return found == progressOfClasses.end() ? nullptr : &found->second;
}

const GameState& Account() { return *GameManager::Instance()->CurrentGameState(); }

} // namespace

ClassScriptable::ClassScriptable()
    : startingInventory(std::make_shared<ItemData>()), startingBackpack(std::make_shared<ItemData>()) {}

Shared<SkillDefinition> ClassScriptable::GetCurrentSkill(int level) const {
    return _skill.at(size_t(std::clamp(level, 0, std::max(0, int(_skill.size()) - 1))));
}

bool ClassScriptable::IsUnlocked() const {
    auto* progress = Progress(Class);
    return progress && (!progress->unlocked || Account().*progress->unlocked);
}

int ClassScriptable::WeaponTierLevel() const {
    auto* progress = Progress(Class);
    return progress ? Account().ArmoryUpgrades.*progress->weaponTier : 0;
}

float ClassScriptable::TotalMaxHPWithUpgrades() const {
    auto* progress = Progress(Class);
    return progress ? baseStats.MaxHP() + float(Account().ArmoryUpgrades.*progress->extraHP) : 0;
}
