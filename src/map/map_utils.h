// Puts things on the tiles of a run's map: by chance, as its level says, or as the run's record has them.
#pragma once

#include "core/map_records.h"
#include "core/weighted_list.h"
#include "engine/definition.h"

class EnemyAIBase;
class GeneratedMap;
class MapEventAsset;
class MapTile;
class ZoneLevelDefinition;
struct WeightedEncounterTile;

class MapUtils {
public:
    // A new map. The same run, level and drawing give the same one. What was placed is added to the run's record.
    static void SetUpMapTile(const ZoneLevelDefinition& definition, GeneratedMap& map);
    static void LoadMapTiles(GeneratedMap& map);

    static MapTileMemento Memento(const MapTile& tile);
    // An encounter as runs remember it: the ids of its enemies. Whom the game no longer knows has left.
    using Enemies = std::vector<Shared<EnemyAIBase>>;
    static std::string SavedEnemies(const Enemies& enemies);
    static Enemies ReadEnemies(const std::string& saved);
    static void Load(const MapTileMemento& memento, MapTile& tile);
    static void SetEvent(MapTile& tile, const std::string& eventName); // unknown: nothing is there

    // How many companions join encounters: twice 1 and once 2 for {1, 1, 2}.
    static std::vector<int> GetEnemyExtraGroups(const ZoneLevelDefinition& level);
    static std::vector<MapTile*> GetAvailableTiles(const GeneratedMap& map, const std::vector<MapTile*>& excluded = {});

private:
    struct Guard {
        MapTile* mapTile;
        Shared<EnemyAIBase> leader;
    };
    static Guard SetupEnemyAtTile(ZoneLevelDefinition& level, const ZoneLevelDefinition& full, MapTile& tile);
    static void SetupEncounters(ZoneLevelDefinition& level, const ZoneLevelDefinition& full, GeneratedMap& map);
    static void AddCompanions(const ZoneLevelDefinition& level, std::vector<Guard> guards, GeneratedMap& map);
    static void SetupEvents(ZoneLevelDefinition& level, GeneratedMap& map);
    static void SetupCustomPopups(ZoneLevelDefinition& level, GeneratedMap& map);
    static void SetupResourcesTiles(ZoneLevelDefinition& level, GeneratedMap& map);
};
