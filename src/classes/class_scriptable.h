// A class of heroes: everything in which heroes differ that isn't their skill's code. The run's
// classes stand in "ClassData/", those of the arena in "ArenaClassData/", named as their PlayerClass.
#pragma once

#include "core/character_stats.h"
#include "core/player_derav_skin_selection.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

class ClassSkinsVariation;
class ItemData;
class ItemScriptable;
class SkillDefinition;
class Condition;
enum class TutorialType : int;

struct ClassLevelStats {
    std::vector<Shared<Perk>> perksToAdd;

    REFLECTED(ClassLevelStats)
};
struct ClassStartingDeck {
    std::vector<EnergyType> startingEnergies;

    REFLECTED(ClassStartingDeck)
};
struct LevelUpEnergiesWeight {
    ::EnergyType energyType = ::EnergyType::None;
    float weight = 0;

    REFLECTED(LevelUpEnergiesWeight)
};

class ClassScriptable : public Definition {
public:
    REFLECTED_TYPE(ClassScriptable)
    ClassScriptable();

    bool ShowsInBestiary = false;
    std::vector<Shared<Condition>> StepsToUnlockClass;
    PlayerDeravSkinSelection playerDeravSkinSelection; // the look of a new hero
    PlayerClass Class = PlayerClass::NONE;
    std::vector<LocalizedText> howToUnlockClassStepMessages;
    LocalizedText localizedClassName;
    CharacterStats baseStats;
    std::vector<Shared<Perk>> allPosiblePerks;  // offered by level-ups: the perks say to whom
    std::vector<ClassLevelStats> StatsPerLevel; // entry min(count - 1, Level - 2)
    std::vector<ClassLevelStats> StatsPerAbsorbLevel;
    std::vector<int> LevelThresholds; // experience to leave each level; the last one repeats
    std::vector<LevelUpEnergiesWeight> LevelUpEnergyWeights;
    Shared<ItemData> startingInventory, startingBackpack;
    std::vector<Shared<Perk>> startingPerks;
    Shared<ItemScriptable> rightItemID, leftItemID; // unused: slimes hold what their skin shows
    SpriteRef classSelectionIcon, classShopIcon;
    std::vector<ClassStartingDeck> allPosibleStartingDecks; // one of them by chance
    std::vector<Shared<Perk>> allPosibleStartingPerks;      // the same
    Shared<ClassSkinsVariation> skinVariation;
    int bestiaryOrder = -1;
    std::vector<Shared<SkillDefinition>> _skill; // by skill level
    TutorialType tutorialType;                   // the lesson about its skill

    void AfterRead();

    Shared<SkillDefinition> GetCurrentSkill(int level) const; // the nearest one there is

    // What the account has reached with this class. Nobody ever unlocks the one of the tutorial.
    bool IsUnlocked() const;
    int WeaponTierLevel() const; // chooses the starting inventory: "THIEF_1"
    int SkillLevel() const;
    float TotalMaxHPWithUpgrades() const;
};
