// What a map of the run looks like: ground, roads, tiles and what grows beside them. Where nobody looks, it is
// never made.
#pragma once

#include "engine/draw/strip_renderer.h"
#include "engine/scenes.h"

class GeneratedMap;

// The look of a land from above.
class MapPlace : public Definition {
public:
    REFLECTED_TYPE(MapPlace)

    SpriteRef ground;
    StripRenderer::Paint closedRoad;
    std::vector<SpriteRef> props;
    std::vector<SpriteRef> plants; // those of the props that the wind bends
};

class MapScenery : public Component {
public:
    REFLECTED_TYPE(MapScenery)

    struct Prop {
        int kind = 0; // of the place's props
        vec2 foot{0}; // as drawn
        float width = 0;

        REFLECTED(Prop)
    };

    void Show(GeneratedMap& map, const MapPlace& place);

private:
    void ShowGround(const GeneratedMap& map, const MapPlace& place);
    void ShowRoads(const GeneratedMap& map, const MapPlace& place);
    void ShowProps(const GeneratedMap& map, const MapPlace& place);

    std::vector<Prop> props;
    TemplateRef tileView, keyView, doorView, propView, plantView;
};
