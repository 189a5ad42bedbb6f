// A map of a run: tiles and roads as they were drawn, and what generation or the run's record put on them.
#pragma once

#include "engine/random.h"
#include "map/map_tile.h"
#include "zones/zone_definition.h"

// As maps are drawn: in units of the screen, x to the right, y down from the picture's upper left corner.
struct DrawnTile {
    enum class Kind { Plain, Key, Door, TowerDoor };

    std::string name;
    vec2 at{0};
    Kind kind = Kind::Plain;
    TemplateRef backdrop; // of the battles here, instead of the zone's
    int difficulty = 0;   // that a tower door leads to
    bool startingTile = false;
    std::vector<std::string> to; // its neighbours; the first one of a key's or a door's is the guard's place
    // Of a map that isn't filled by chance.
    std::vector<Shared<EnemyAIBase>> enemies;
    std::string event, dialog;
    std::optional<ResourceAmountData> resource;

    REFLECTED(DrawnTile)
};
REFLECT_ENUM(DrawnTile::Kind, Plain, Key, Door, TowerDoor)

struct DrawnPath {
    std::string from, to;
    std::vector<vec2> points; // 3n + 1 of them for n curves

    REFLECTED(DrawnPath)
};

class GeneratedMap : public Component {
public:
    REFLECTED_TYPE(GeneratedMap)

    static constexpr float unit = 180;    // of the screen in one of the world
    static constexpr float slant = 1.13f; // how much longer than wide the ground is, as it is seen from the side

    MapSizeType MapSize = MapSizeType::Large;
    bool BossMap = false;
    bool hardcoded = false; // its tiles have their own content
    bool isTower = false;   // a floor of the endless tower
    float height = 1920;    // of its picture

    const std::vector<MapTile*>& AllMapTiles() const { return allMapTiles; }
    KeyMapTile* keyMapTile = nullptr; // or none
    std::vector<DoorMapTile*> doorMapTiles;
    MapTile* startingTile = nullptr;
    SeededRandom RandomGeneration;

    MapTile* FindTile(std::string_view name) const; // or none
    vec3 ToWorld(vec2 drawn) const;                 // seen from this object

    // ---- Ways: over tiles that nothing blocks; both ends may be blocked

    bool Reacheable(const MapTile& from, const MapTile& to) const;
    std::vector<MapTileConnection> FindWay(MapTile& from, MapTile& to) const; // empty when there is none

    // All that can be reached from the start. Beyond the origin, if any, nothing is listed.
    std::vector<MapTile*> UnlockedTiles(const MapTile* origin) const;

    // Fills the tiles, from the run's record if it has been here before.
    virtual void Fill();
    virtual void CreateRandomMap();
    virtual void LoadMap();
    virtual bool HasDataToLoad() const;

protected:
    void Awake() override;

private:
    void MakeTile(const DrawnTile& drawn, Object& parent);
    void MakeRoad(const DrawnPath& drawn, Object& parent);

    std::vector<DrawnTile> tiles;
    std::vector<DrawnPath> paths;
    std::vector<MapTile*> allMapTiles;
};
