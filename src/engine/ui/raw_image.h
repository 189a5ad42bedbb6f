#pragma once

#include "engine/ui/graphic.h"

// A texture in the rectangle of its object: what a camera drew, a portrait, a banner.
class RawImage : public Graphic {
public:
    REFLECTED_TYPE(RawImage)

    std::shared_ptr<Texture> texture; // none: nothing is drawn
    Rect uv{vec2(0), vec2(1)};        // the part that is shown; (0, 0) is the lower left corner

    void DrawGraphic(float alpha) override;
    vec2 PreferredSize() const override;
};
