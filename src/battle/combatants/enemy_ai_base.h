// What an enemy is: who, how strong at which level, what it carries and what it may drop. The
// authored definition is shared; every battle works on copies made for its zone and level.
#pragma once

#include "core/character_stats.h"
#include "core/item_records.h"
#include "core/weighted_list.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class ClassScriptable;
class Condition;
class EnergyScriptable;
class ItemData;
class ItemScriptable;
class PlayerState;
class ZoneDefinition;
struct EnemyStrength;
struct WeightedEncounterTile;

enum class EnemyType { Common = 0, Companion = 1, Elite = 2, Boss = 3 };
REFLECT_ENUM(EnemyType, Common, Companion, Elite, Boss)

struct EnemyDropChance {
    float chance = 0;
    Shared<ItemScriptable> item;

    REFLECTED(EnemyDropChance)
};
class EnemyDrops : public Definition {
public:
    REFLECTED_TYPE(EnemyDrops)
    std::vector<EnemyDropChance> drops;
};
struct EnemyReward {
    int minGold = 0, maxGold = 0;
    Shared<EnemyDrops> drops; // or none

    REFLECTED(EnemyReward)
};

// A step of the ladder, used from its level on.
struct EnemyLevelStats {
    int Level = 0;
    EnemyReward rewards;
    CharacterStats stats;
    std::vector<ItemSerializableData> currentInventory; // 3 x 2

    REFLECTED(EnemyLevelStats)
};

// How enemies grow: further steps of their ladder, made of the first one.
struct EnemyGrowthStep {
    int Level = 0;
    int draws = 0;  // more energies each turn
    float deck = 1; // how many times the energies of its deck
    float gold = 1;
    std::vector<Shared<Perk>> traits; // beside its own

    REFLECTED(EnemyGrowthStep)
};
class EnemyGrowth : public Definition {
public:
    REFLECTED_TYPE(EnemyGrowth)
    std::vector<EnemyGrowthStep> steps;
};

class EnemyAIBase : public Definition {
public:
    REFLECTED_TYPE(EnemyAIBase)

    std::string enemyID;   // the asset's name unless told otherwise
    std::string enemyName; // also of its view and its texts
    bool showInBestiary = true;
    bool canBeCaptured = true;
    Shared<EnemyAIBase> enemyToCapture;      // in place of this one
    Shared<ZoneDefinition> home;             // of one that is met nowhere else; none in the lands
    std::vector<Shared<Condition>> homeOnce; // when all are met; until then in the lands
    EnemyType enemyType = EnemyType::Common;
    LocalizedText localizedEnemyName, localizedEnemyDescription;
    WeightedList<WeightedEncounterTile> alliesDefinition; // companions that may join it
    std::vector<EnemyLevelStats> baseStatsPerLevel;       // ascending, at least one
    Shared<EnemyGrowth> growth;                           // adds steps after those, or none
    std::vector<Shared<Perk>> traits;                     // at every level
    Shared<ClassScriptable> enemyClass;                   // of one that fights like a hero

    // Of a copy made for a battle.
    std::shared_ptr<CharacterStats> baseStats;
    std::shared_ptr<ItemData> currentInventory;
    EnemyReward rewards;
    std::vector<Shared<EnergyScriptable>> EnergyDeck;
    std::shared_ptr<PlayerState> playerState; // of an opponent made of a saved hero, or of one with a class
    bool fromArena = false;

    // On the step of its ladder that zone and map ask for; its stats may follow another level.
    static std::shared_ptr<EnemyAIBase> CreateInstance(const EnemyAIBase& enemyTemplate, const EnemyStrength& strength,
                                                       std::optional<int> strengthLevel = {});
    static std::shared_ptr<EnemyAIBase> CreateInstance(std::shared_ptr<PlayerState> savedHero,
                                                       const EnemyStrength& strength);

    void InitDeck();
    void AfterRead();
};

class BasicDerav : public EnemyAIBase {
public:
    REFLECTED_TYPE(BasicDerav)
};
