// A floor of the endless tower as a map: one thing waits there, then a door leads on without a key.
//
// What waits is chosen on the tower's own map and stands in the run's record before the floor is loaded.
#pragma once

#include "map/generated_map.h"
#include "zones/tower_map_definition.h"

class TowerZoneDefinition;

// An event that is drawn when its floor is first seen.
struct MapTileMementoLazyEvent {
    int towerMapDefinitionIndex = 0;
    std::string eventID; // name of the event; empty until it is drawn
    bool saved = false;

    REFLECTED(MapTileMementoLazyEvent)
};

class TowerGeneratedMap : public GeneratedMap {
public:
    REFLECTED_TYPE(TowerGeneratedMap)

    static constexpr const char* contentTile = "1";

    // What a node of the tower holds. Enemies leave the zone's lists until all have come.
    static MapTileMemento SetupTowerMapTileData(SeededRandom& random, TowerZoneDefinition& zone,
                                                const TowerMapDefinition& floor, TowerNodeType type, int floorIndex);

    void Fill() override;
    void LoadMap() override;

private:
    void LoadEvent(MapTileMemento& memento, MapTile& tile);
};

// A door that opens with the difficulty that it stands for, and shows which one that is.
class TowerDoorMapTile : public DoorMapTile {
public:
    REFLECTED_TYPE(TowerDoorMapTile)

    int difficulty = 0;

    bool CanOpen() const override;

protected:
    void Start() override;
};
