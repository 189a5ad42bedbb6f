// Drawing triangles. Everything visible ends here, as few large batches.
//
// Coordinates are screen units with y pointing up and (0, 0) in the lower left corner: the
// screen is at least 1080 wide and 1920 high, and larger one way when its shape differs.
#pragma once

#include "engine/draw/texture.h"

enum class Blend { Normal, Add, Multiply };

// Laid out as the renderer wants it.
struct Vertex {
    vec2 position;
    uint8_t r = 255, g = 255, b = 255, a = 255;
    vec2 uv;

    // Alpha is multiplied in. What is above 1 is cut off here; see Look.
    void SetColor(Color color) {
        float alpha = std::clamp(color.a, 0.f, 1.f);
        auto byte = [alpha](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * alpha * 255 + 0.5f); };
        r = byte(color.r), g = byte(color.g), b = byte(color.b), a = uint8_t(alpha * 255 + 0.5f);
    }
};

// How a picture is coloured: what materials do elsewhere.
struct Look {
    Color tint;              // components above 1 brighten towards white
    float grey = 0;          // 1: without any colour of its own
    Color cover{1, 1, 1, 0}; // laid over its shape, as strongly as its alpha says: a white flash
    Blend blend = Blend::Normal;

    friend bool operator==(const Look&, const Look&) = default;
    REFLECTED(Look)
};
REFLECT_ENUM(Blend, Normal, Add, Multiply)

// How much of a picture is shown: a bar, a clock.
enum class FillWay { Horizontal, Vertical, Radial };
REFLECT_ENUM(FillWay, Horizontal, Vertical, Radial)
struct Filling {
    FillWay way = FillWay::Horizontal;
    float amount = 1;
    bool reversed = false; // from the right, from the top, counter-clockwise
    float start = 0;       // of a radial one: degrees clockwise from the top
    REFLECTED(Filling)
};

class Draw {
public:
    // The look comes on top of the colours of the vertices. Without a texture these are plain.
    static void Triangles(const Texture* texture, const Look& look, const Vertex* vertices, size_t vertexCount,
                          const int* indices, size_t indexCount);
    // Corners in the order lower left, upper left, upper right, lower right.
    static void Quad(const Texture* texture, const Look& look, const vec2 (&corners)[4], const Rect& uv);
    // matrix places the rectangle; a sprite with borders is stretched as a nine-slice if asked.
    // Without a sprite the rectangle has a plain colour.
    static void Picture(const Sprite* sprite, const Look& look, const mat4& matrix, const Rect& rect,
                        bool sliced = false, float borderScale = 1);

    // The same, but only a part of it.
    static void Filled(const Sprite* sprite, const Look& look, const mat4& matrix, const Rect& rect,
                       const Filling& fill, bool sliced = false, float borderScale = 1);

    static void PushClip(const Rect& rect); // what is outside is not drawn; narrows the last one
    static void PopClip();

    static float PixelsPerUnit(); // of the present target

    // Into a texture, which is cleared first; its lower left corner becomes (0, 0).
    static void SetTarget(Texture* target, vec2 sizeInUnits, Color clear = Color(0, 0, 0, 0));

    static void Flush(); // draws what has gathered

    static inline int triangles = 0, batches = 0; // of this frame, so far
};
