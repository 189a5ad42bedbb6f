// A picture that stands in the world.
#pragma once

#include "engine/draw/renderer.h"

enum class Facing {
    Object,  // as its object is turned
    Camera,  // always flat towards the camera
    Upright, // stands upright and turns around itself towards the camera
    Ground,  // lies on the ground: a shadow, a glow
};
REFLECT_ENUM(Facing, Object, Camera, Upright, Ground)

class SpriteRenderer : public Renderer {
public:
    REFLECTED_TYPE(SpriteRenderer)

    SpriteRef sprite;
    vec2 size{0};     // in the world; a side that is 0 follows from the other and the picture's shape
    vec2 pivot{0.5f}; // the point of the picture that stands at the object's place
    Facing facing = Facing::Object;
    bool flipped = false;   // left and right
    bool turnsOver = false; // what faces the camera is the other way round, too, when its object is seen from behind
    float lean = 0;  // how far it leans to the right above its pivot, and to the left below, as a share of the height
    float drift = 0; // how far it has moved to the right, in widths; what leaves there comes back on the left
    bool sliced = false;              // keeps its corners when it is stretched
    std::shared_ptr<Texture> texture; // instead of the sprite: a portrait, recoloured pixels

    void Draw(const View& view) override;
    bool LiesFlat() const override { return facing == Facing::Ground; }

private:
    vec2 Size(const Sprite* shown) const;
    void DrawSpreadingColor(const View& view, const Texture* page, const Look& look, const vec3 (&corners)[4],
                            const Rect& uv, size_t material) const;
};
