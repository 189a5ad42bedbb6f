// A road: a strip along a line on the ground, that can be filled part of the way.
//
// "_AnimationProgress" from 0 to 1 is how much of it is filled, or there at all when the unfilled
// part has no colour; from the end instead of the start when "_AnimationDir" isn't 0.
#pragma once

#include "engine/draw/renderer.h"
#include "engine/motion/spline.h"

class StripRenderer : public Renderer {
public:
    struct Paint {
        Color inside, rim;
        REFLECTED(Paint)
    };
    REFLECTED_TYPE(StripRenderer)

    Spline line; // seen from the object
    float width = 1, rim = 0.1f;
    Paint empty{Color::Hex(0xB9C58C), Color::Hex(0x4E7F48, 0.55f)};
    Paint filled{Color::Hex(0xFBE7B8), Color::Hex(0xB98A52)};

    void Draw(const View& view) override;
    bool LiesFlat() const override { return true; }
};
