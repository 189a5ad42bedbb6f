// The places that a run is played in. A zone has maps up to a boss, its own look, and how strong and
// how generous it is. Several zones, its difficulties, make an area of the story map.
//
// The name of a zone's asset is its identity: runs and the account are saved with it.
#pragma once

#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"
#include "zones/weighted_rarity.h"
#include "zones/weighted_tiles.h"

class MapPlace;
class Condition;
class TownHallZoneUnlockScriptable;

// A map drawn by hand, ready to be filled. Its asset name is saved.
class GeneratedMapData : public Definition {
public:
    REFLECTED_TYPE(GeneratedMapData)

    TemplateRef mapTemplate; // a GeneratedMap
};

enum class MapSizeType { Large = 0, Small = 1 };
REFLECT_ENUM(MapSizeType, Large, Small)

// What is to be found on one map of a zone. Generation draws from a Clone.
class ZoneLevelDefinition : public Definition {
public:
    REFLECTED_TYPE(ZoneLevelDefinition)

    TemplateRef useThisMap; // instead of a map drawn by chance
    MapSizeType mapSize = MapSizeType::Large;
    int extraEnemyCount = 0; // encounters beside the guards of door and key
    WeightedList<WeightedEncounterTile> encounterTiles;
    int doubleEnemies = 0, tripleEnemies = 0; // encounters that get one companion, or two
    int customPopupsCount = 0;
    WeightedList<WeightedCustomTile> customTiles;
    int eventCount = 0;
    std::vector<std::string> eventFolders;       // all events there that have a weight may come up
    WeightedList<WeightedEventTile> eventsTiles; // a Clone's
    int resourcesTilesCount = 0;
    WeightedList<WeightedResourceTile> resourceTiles;

    bool HardcodedMap() const { return bool(useThisMap); }
    std::shared_ptr<ZoneLevelDefinition> Clone() const; // with entries of its own
};

class ZoneDefinition : public Definition {
public:
    REFLECTED_TYPE(ZoneDefinition)

    std::vector<Shared<EnemyAIBase>> ExtraEnemiesForBestiary; // beside those of its maps; its boss first
    SpriteRef zoneDifficultyIcon, zoneView;
    std::string zoneName; // key of shops, bestiary and statistics
    LocalizedText zoneTitle, zoneDescription;
    TemplateRef zoneWeatherTemplate;
    Color light;                                             // of its time of day, on its maps and in its battles
    Shared<MapPlace> mapPlace;                               // what its maps look like
    TemplateRef defaultEnviroment;                           // behind its battles
    TemplateRef playerMapCharacterViewTemplate;              // the hero on its maps
    std::vector<Shared<ZoneLevelDefinition>> mapDefinitions; // by map level; the boss follows the last one
    std::vector<Shared<GeneratedMapData>> smallMaps, largeMaps, bossMaps;
    Shared<TownHallZoneUnlockScriptable> unlockUpgrade; // none: open from the start
    bool enemiesHaveShrineUpgradeActive = false;        // their energies strengthen their items
    int enemyStartingLevel = 0;                         // added to the map's
    int enemyExtraEnergies = 0;
    int extraFlatHP = 0;
    float extraHPPercentPerLevel = 1;
    int extraEXP = 0;
    float extraGoldRewardPercent = 0;
    float extraShopPricePercent = 0;
    WeightedListList weightedRarityChestList;
    WeightedListList allRarityModifiers; // of curses, by tower floor

    bool EnemiesHaveShrineUpgradeActive() const { return enemiesHaveShrineUpgradeActive; }
    bool IsUnlocked() const;
    const Shared<GeneratedMapData>& GetMap(std::string_view mapName) const; // throws when there is none
};

// A difficulty of the endless tower. A climb draws from a Clone.
class TowerZoneDefinition : public ZoneDefinition {
public:
    REFLECTED_TYPE(TowerZoneDefinition)

    WeightedList<WeightedEncounterTile> allPossibleEnemies, allPossibleBosses, allPossibleEliteEnemies;
    Shared<EnemyAIBase> finalBoss; // or none: one of the bosses
    std::vector<std::string> eventFolders;
    WeightedList<WeightedEventTile> allMapEvents; // a Clone's
    bool EliteRemoveCurses = false;

    void ResetWeights();
    std::shared_ptr<TowerZoneDefinition> Clone() const; // with entries of its own
};

// An area of the story map.
class ZoneGroupDefinition : public Definition {
public:
    REFLECTED_TYPE(ZoneGroupDefinition)

    std::vector<Shared<Condition>> bestiaryStepsToUnlock;
    Shared<ZoneGroupDefinition> requiredZoneGroup;
    std::vector<Shared<ZoneDefinition>> zones; // the easiest first
    SpriteRef zoneIcon;
    std::string zoneGroupName; // its key
    LocalizedText zoneGroupNameLocalizedString;

    bool IsUnlocked() const; // one of its zones is
    bool IsKnown() const;    // the area before it is open
};
