/*
 * Draws one texture over the rectangle of its object. The local corners go through ScreenMatrix,
 * so the quad follows the object's transform, and the alpha passed in multiplies that of the tint.
 */
#include "engine/ui/raw_image.h"

REFLECTION_TYPE(RawImage, Graphic)

void RawImage::DrawGraphic(float alpha) {
    if (!texture) return;
    auto matrix = ScreenMatrix();
    auto area = GetObject().GetRect()->LocalRect();
    auto place = [&](float x, float y) { return vec2(matrix * vec4(x, y, 0, 1)); };
    vec2 corners[4] = {place(area.min.x, area.min.y), place(area.min.x, area.max.y), place(area.max.x, area.max.y),
                       place(area.max.x, area.min.y)};
    Look look;
    look.tint = color.WithAlpha(color.a * alpha);
    // The rows of a texture count from the top.
    Draw::Quad(texture.get(), look, corners, {vec2(uv.min.x, 1 - uv.min.y), vec2(uv.max.x, 1 - uv.max.y)});
}

// Without a texture it asks for no room.
vec2 RawImage::PreferredSize() const { return texture ? vec2(texture->width, texture->height) : vec2(0); }
