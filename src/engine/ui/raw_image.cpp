#include "engine/ui/raw_image.h"

REFLECTION_TYPE(RawImage, Graphic)

void RawImage::DrawGraphic(float alpha) {
    if (!texture) return;
    vec3 places[4];
    GetObject().GetRect()->WorldCorners(places);
    vec2 corners[4] = {places[0], places[1], places[2], places[3]};
    Look look;
    look.tint = color.WithAlpha(color.a * alpha);
    // The rows of a texture count from the top.
    Draw::Quad(texture.get(), look, corners, {vec2(uv.min.x, 1 - uv.min.y), vec2(uv.max.x, 1 - uv.max.y)});
}

vec2 RawImage::PreferredSize() const { return texture ? vec2(texture->width, texture->height) : vec2(0); }
