// A flat piece of ground, its picture repeated: forwards as it is, to both sides of the middle as in a mirror, so that
// its sides need not match.
#pragma once

#include "engine/draw/renderer.h"

class GroundRenderer : public Renderer {
public:
    REFLECTED_TYPE(GroundRenderer)

    SpriteRef sprite;
    vec2 size{10}; // along the object's right and forward axes; the object stands in the middle
    vec2 tile{0};  // of one picture, an odd number of them side by side; 0: a single one fills it all

    void Draw(const View& view) override;
    bool LiesFlat() const override { return true; }

private:
    void DrawColumn(const View& view, int column) const; // 0: the middle one
};
