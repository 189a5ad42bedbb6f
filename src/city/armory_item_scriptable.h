// What the armory sells: for good, to all heroes of a class or to a pet. The ids of those bought are saved.
#pragma once

#include "core/city_records.h"
#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/text/texts.h"

// Matched with PlayerClass by name.
enum class ArmoryUpgradeType {
    SHRINE,
    WARRIOR,
    THIEF,
    SORCERER,
    ALCHEMIST,
    BERSERKER,
    BARD,
    PALADIN,
    NECROMANCER,
    PET
};
REFLECT_ENUM(ArmoryUpgradeType, SHRINE, WARRIOR, THIEF, SORCERER, ALCHEMIST, BERSERKER, BARD, PALADIN, NECROMANCER, PET)

class PetScriptable;

class ArmoryItemScriptable : public Definition {
public:
    REFLECTED_TYPE(ArmoryItemScriptable)

    ArmoryUpgradeType armoryUpgradeType = ArmoryUpgradeType::SHRINE;
    std::vector<Shared<ArmoryItemScriptable>> requirementUpgrades; // to be bought before
    SpriteRef Icon;
    Color IconColor;
    LocalizedText Title, Description;
    int Cost = 0;
    int upgradeID = -1; // saved; never to be changed

    virtual void ApplyUpgrade(ArmoryUpgrades& record) const; // an override ends with this one
    // Whose heroes start with better cards from now on.
    virtual std::vector<PlayerClass> ClassesWithBetterItems() const { return {}; }

    virtual Shared<PetScriptable> Pet() const { return nullptr; } // whom it is for, unless it is for heroes

    bool IsBought() const;
    virtual LocalizedText WhyLocked() const; // none: it can be bought
    PlayerClass Class() const;               // NONE when it is for no class
};

// For the heroes of a class. Each class has a kind of its own.
class ArmoryClassUpgrade : public ArmoryItemScriptable {
public:
    REFLECTED(ArmoryClassUpgrade)

    int extraHP = 0, extraEnergy = 0, extraSkillLevel = 0;

    void ApplyUpgrade(ArmoryUpgrades& record) const override;
};
