/*
 * Dresses a generated map for display: a tiled ground, a strip for each road, the props beside
 * them, and a view for each tile. Show is the only way in and runs these steps one after the
 * other. It has to run before the tiles' Init, since MapTile::Init fills a view only if the tile
 * already has one. The strips live on the objects of the paths and are entered in the connections
 * at both ends, where the map's code can light them up.
 */
#include "map/map_scenery.h"

#include "engine/draw/ground_renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "map/bezier_spline.h"
#include "map/generated_map.h"
#include "map/map_tile_view.h"

REFLECTION(MapScenery::Prop, void, kind, foot, width)
REFLECTION_TYPE(MapPlace, Definition, ground, closedRoad, props, plants)
REFLECTION_TYPE(MapScenery, Component, props, tileView, keyView, doorView, propView, plantView)

static constexpr float roadWidth = 64 / GeneratedMap::unit, roadRim = 7 / GeneratedMap::unit;

void MapScenery::Show(GeneratedMap& map, const MapPlace& place) {
    ShowGround(map, place);
    ShowRoads(map, place);
    ShowProps(map, place);
    for (auto* tile : map.AllMapTiles()) {
        // The tile's class decides here, not its type field; what is neither key nor door gets the
        // plain view.
        auto& look = dynamic_cast<KeyMapTile*>(tile) ? keyView : dynamic_cast<DoorMapTile*>(tile) ? doorView : tileView;
        tile->view = look.Instantiate<MapTileView>(&tile->GetObject());
    }
}

// One picture over the map's width, and enough beside it for the widest screen.
void MapScenery::ShowGround(const GeneratedMap& map, const MapPlace& place) {
    vec2 picture = vec2(1080, 1920 * GeneratedMap::slant) / GeneratedMap::unit;
    // Counted in whole pictures, two more than the map needs: a height of 3840 gives 3840 / 1920 +
    // 2 = 4 pictures.
    float length = std::ceil(map.height / 1920 + 2) * picture.y;
    auto& ground = Object::Create("Ground", &GetObject())->Add<GroundRenderer>();
    // For a ground centred on this point, it begins one picture before zero: with 4 pictures the
    // centre lies at 1, and it reaches from -1 to 3.
    ground.GetTransform().SetLocalPosition({0, 0, length / 2 - picture.y});
    ground.sprite = place.ground;
    ground.size = {picture.x * 7, length};
    ground.tile = picture;
    ground.sortingOrder = -1; // below the roads
}

void MapScenery::ShowRoads(const GeneratedMap& map, const MapPlace& place) {
    for (auto* tile : map.AllMapTiles())
        for (auto& connection : tile->connections) {
            if (connection.startingProgress != 0) continue; // each road once
            auto& path = *connection.path;
            std::vector<vec3> line;
            // Six steps for each cubic piece, as neighbouring pieces share a point: 4 points give
            // 6 * 3 / 3 = 6 steps, 7 points give 12. A path needs at least two points, or there
            // would be no steps to divide by below.
            int steps = 6 * (int(path.points.size()) - 1) / 3;
            // Both ends are sampled, so 6 steps make 7 points. They are turned into the path's own
            // space because the strip becomes a component of that same object.
            for (int i = 0; i <= steps; i++)
                line.push_back(path.GetTransform().ToLocal(path.GetPoint(float(i) / float(steps))));
            auto& road = path.GetObject().Add<StripRenderer>();
            road.line = Spline(std::move(line));
            road.width = roadWidth;
            road.rim = roadRim;
            road.empty = place.closedRoad;
            road.ownLight = 0.5f; // the way has to be found by night, too
            // The connection at the other end shares the path, so it is found by address and gets
            // the same strip. Progress set from either side then shows on one road.
            connection.pathRenderer = &road;
            for (auto& back : connection.endTile->connections)
                if (back.path == &path) back.pathRenderer = &road;
        }
}

void MapScenery::ShowProps(const GeneratedMap& map, const MapPlace& place) {
    // Also keeps the remainder below from dividing by zero.
    if (place.props.empty()) return;
    auto* parent = Object::Create("Props", &GetObject());
    for (auto& prop : props) {
        // Kinds beyond the list wrap around: with 5 pictures, kind 7 shows number 2.
        auto& shown = place.props[size_t(prop.kind) % place.props.size()];
        // A plant has to stand in both lists of the place, since it is recognised by being the
        // same sprite.
        bool isPlant = std::ranges::any_of(place.plants, [&](auto& plant) { return plant.Get() == shown.Get(); });
        auto* object = (isPlant ? plantView : propView).Instantiate(parent);
        object->GetTransform().SetLocalPosition(map.ToWorld(prop.foot));
        auto& picture = object->Need<SpriteRenderer>();
        picture.sprite = shown;
        picture.size = vec2(prop.width / GeneratedMap::unit);
    }
}
