/*
 * Builds tiles and roads from their drawn lists, then gives the tiles their content. Awake makes
 * all tiles before it links neighbours and lays roads, since both are found by name. Fill needs
 * these tiles: it seeds each one and, unless the map is hardcoded, resets their types and has them
 * filled from the run's record or by generation. The order of the drawn list carries through to
 * allMapTiles, and linking and seeding both depend on it.
 */
#include "map/generated_map.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "engine/log.h"
#include "events/map_event_asset.h"
#include "map/bezier_spline.h"
#include "map/map_utils.h"
#include "map/tower_map.h"

REFLECTION(DrawnTile, void, name, at, kind, backdrop, difficulty, startingTile, to, enemies, event, dialog, resource)
REFLECTION(DrawnPath, void, from, to, points)
REFLECTION_TYPE(GeneratedMap, Component, MapSize, BossMap, hardcoded, isTower, height, tiles, paths)

void GeneratedMap::Awake() {
    auto* tileParent = Object::Create("Tiles", &GetObject());
    for (auto& tile : tiles) MakeTile(tile, *tileParent);
    // A second pass, as a tile may name one further down the list. allMapTiles[i] was made from
    // tiles[i], so one index serves both. An unknown name is logged and left out.
    for (size_t i = 0; i < tiles.size(); i++)
        for (auto& name : tiles[i].to)
            if (auto* neighbour = FindTile(name)) allMapTiles[i]->connectedTiles.push_back(neighbour);
            else Log::Error(GetObject().name + ": there is no tile " + name);
    auto* roadParent = Object::Create("Roads", &GetObject());
    for (auto& path : paths) MakeRoad(path, *roadParent);
    // Map puts the hero here when the record names no tile of this map, so a map can't do without
    // it.
    if (!startingTile) throw std::runtime_error(GetObject().name + " has no starting tile");
}

void GeneratedMap::MakeTile(const DrawnTile& drawn, Object& parent) {
    auto* object = Object::Create(drawn.name, &parent);
    object->GetTransform().SetLocalPosition(ToWorld(drawn.at));
    MapTile* tile = nullptr;
    switch (drawn.kind) {
    case DrawnTile::Kind::Plain: tile = &object->Add<MapTile>(); break;
    case DrawnTile::Kind::Key: tile = keyMapTile = &object->Add<KeyMapTile>(); break;
    case DrawnTile::Kind::Door: tile = doorMapTiles.emplace_back(&object->Add<DoorMapTile>()); break;
    case DrawnTile::Kind::TowerDoor: {
        auto& door = object->Add<TowerDoorMapTile>();
        door.difficulty = drawn.difficulty;
        tile = doorMapTiles.emplace_back(&door);
        break;
    }
    }
    allMapTiles.push_back(tile);
    tile->startingTile = drawn.startingTile;
    // The first tile marked as start wins; of several key tiles, the last one does.
    if (drawn.startingTile && !startingTile) startingTile = tile;
    tile->hardCodedBattleEnviroment = drawn.backdrop;

    // A tile gets one content at most, looked for in this order: enemies, event, dialog, resource.
    // Unless the map is hardcoded, Fill sets the type back to NONE afterwards.
    if (!drawn.enemies.empty()) {
        tile->type = MapTileType::ENCOUNTER;
        tile->currentEnemy = drawn.enemies;
    } else if (!drawn.event.empty()) MapUtils::SetEvent(*tile, drawn.event);
    else if (!drawn.dialog.empty()) {
        tile->type = MapTileType::CUSTOM;
        tile->popupName = drawn.dialog;
    } else if (drawn.resource) {
        tile->type = MapTileType::RESOURCE;
        tile->resourceData = drawn.resource;
    }
}

void GeneratedMap::MakeRoad(const DrawnPath& drawn, Object& parent) {
    auto *from = FindTile(drawn.from), *to = FindTile(drawn.to);
    if (!from || !to) return Log::Error(GetObject().name + ": a road leads nowhere");
    auto& path = Object::Create(drawn.from + "-" + drawn.to, &parent)->Add<BezierSpline>();
    for (auto& point : drawn.points) path.points.push_back(ToWorld(point));
    // Both directions share one curve: this end starts at progress 0, the other at 1.
    from->connections.push_back({.endTile = to, .path = &path, .startingProgress = 0});
    to->connections.push_back({.endTile = from, .path = &path, .startingProgress = 1});
}

// Across, 540 is the middle of the picture; y is turned around, as it grows downwards there. At a
// height of 1920, the point (720, 1740) lands at x = 1, z = 1.13.
vec3 GeneratedMap::ToWorld(vec2 drawn) const { return {(drawn.x - 540) / unit, 0, (height - drawn.y) / unit * slant}; }

MapTile* GeneratedMap::FindTile(std::string_view name) const {
    for (auto* tile : allMapTiles)
        if (tile->GetObject().name == name) return tile;
    return nullptr;
}

void GeneratedMap::Fill() {
    // On a map without a key tile the hero is given the key, and that is saved at once.
    if (!keyMapTile && !Hero().hasKey) {
        Hero().hasKey = true;
        Game().SavePlayerState();
    }
    // Added unsigned, so a large sum wraps around instead of overflowing. The same run and level
    // give the same seeds, handed out in tile order; moving a tile in the list changes what it
    // gets.
    auto seed = uint32_t(MapGenerationSeededSystem::Instance()->CachedRandom) + uint32_t(Record().mapLevel);
    RandomGeneration = SeededRandom(int32_t(seed));
    for (auto* tile : allMapTiles) tile->SetSeed(RandomGeneration.Next());
    if (hardcoded) return;
    for (auto* tile : allMapTiles) tile->type = MapTileType::NONE;
    if (HasDataToLoad()) LoadMap();
    else CreateRandomMap();
}

void GeneratedMap::CreateRandomMap() {
    auto& levels = CurrentZone().mapDefinitions;
    // Throws when the zone has no definition for this level.
    MapUtils::SetUpMapTile(*levels.at(size_t(Record().mapLevel)), *this);
}
void GeneratedMap::LoadMap() { MapUtils::LoadMapTiles(*this); }
bool GeneratedMap::HasDataToLoad() const { return !Record().mapData.tilesData.empty(); }
