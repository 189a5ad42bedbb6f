// A flat piece of ground, its picture repeated.
#pragma once

#include "engine/draw/renderer.h"

class GroundRenderer : public Renderer {
public:
    REFLECTED_TYPE(GroundRenderer)

    SpriteRef sprite;
    vec2 size{10}; // along the object's right and forward axes; the object stands in the middle
    vec2 tile{0};  // of one picture; 0: a single one fills it all

    void Draw(const View& view) override;
    bool LiesFlat() const override { return true; }
};
