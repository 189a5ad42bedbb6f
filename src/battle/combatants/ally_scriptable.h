// A slime that fights beside the hero: a pet, or a helper that an event sends.
#pragma once

#include "core/character_stats.h"
#include "engine/text/texts.h"

class ClassScriptable;
class ItemData;

// How strong it is on one level, and what it carries. Every reader gets copies.
class AllyLevelDefinition {
public:
    CharacterStats Stats() const { return stats.Clone(); }
    std::shared_ptr<ItemData> Inventory() const;

    REFLECTED(AllyLevelDefinition)

private:
    CharacterStats stats;
    Shared<ItemData> inventory;
};

class AllyScriptable : public Definition {
public:
    REFLECTED_TYPE(AllyScriptable)

    LocalizedText localizedName;
    std::vector<AllyLevelDefinition> allyLevelDefinitions; // from level 1 on
    Shared<ClassScriptable> allyClass;                     // that it fights as, or none
    std::string deravName;                                 // of its figures and its portrait
    std::string id;

    const AllyLevelDefinition& LevelDefinition(int index) const; // the nearest one there is
};
