// A place on the map of a run, with whatever waits there: enemies, an event, a shop, wood to gather ...
//
// What players see of it is its view, which may be missing: the same map is played without pictures.
#pragma once

#include "core/map_records.h"
#include "core/resources_data.h"
#include "core/seeded_systems.h"
#include "engine/definition.h"
#include "engine/object.h"

class BezierSpline;
class EnemyAIBase;
class MapEventAsset;
class MapTile;
class MapTileView;
class StripRenderer;

// A road as seen from one of its ends.
struct MapTileConnection {
    MapTile* endTile = nullptr;
    Ref<BezierSpline> path;
    Ref<StripRenderer> pathRenderer; // or none
    int startingProgress = 0;        // 0: the path starts here; else it ends here and is walked backwards
};

class MapTile : public Component {
public:
    REFLECTED_TYPE(MapTile)

    Event<MapTile*> OnTileCleared;

    bool startingTile = false;
    std::vector<MapTile*> connectedTiles; // the first one of a key's or a door's is its guard's
    std::vector<MapTileConnection> connections;

    // Its content, by type.
    MapTileType type = MapTileType::NONE;
    std::vector<Shared<EnemyAIBase>> currentEnemy;
    std::shared_ptr<MapEventAsset> currentEvent;
    std::optional<ResourceAmountData> resourceData;
    std::string popupName; // of the dialog that opens here; empty: none

    bool isOcupated = false;               // nobody gets past it before it is cleared
    TemplateRef hardCodedBattleEnviroment; // instead of the zone's
    Ref<MapTileView> view;

    // All chance of this tile: its dialogs, its event's consequences, its battle.
    int Seed() const { return seed; }
    void SetSeed(int newSeed); // its streams begin anew
    ::SeedSubSystem& SeedSubSystem() { return seeds; }

    virtual void Init(); // when all tiles have their content
    const std::string& CheckEvent() const { return popupName; }
    void ClearTile();                                                        // the caller saves
    virtual bool IsWorthAVisit() const { return type != MapTileType::NONE; } // something waits there
    int Index() const { return GetObject().SiblingIndex(); }                 // as the run's record has it
    const MapTileConnection* ConnectionTo(const MapTile& tile) const;        // or none
    std::string BattleEnviroment() const;                                    // its name

private:
    int seed = 0;
    ::SeedSubSystem seeds{0};
};

// Where the key lies that opens the map's doors.
class KeyMapTile : public MapTile {
public:
    REFLECTED_TYPE(KeyMapTile)

    void Init() override;
    bool IsWorthAVisit() const override; // until the key is taken
    void GrabKey();
    void ClearKey();
};

// A way out.
class DoorMapTile : public MapTile {
public:
    REFLECTED_TYPE(DoorMapTile)

    bool IsWorthAVisit() const override { return CanOpen(); }
    virtual bool CanOpen() const;  // with the key
    virtual Task<bool> OpenDoor(); // tries it; answers, once it stands open, true
};
