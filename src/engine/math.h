// Vectors, colours and rectangles. World and interface both have y pointing up.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

using glm::ivec2;
using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

// Red, green, blue and alpha from 0 to 1; above 1 a tint brightens.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // 0xFFC63F
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    friend constexpr bool operator==(const Color&, const Color&) = default;
    friend constexpr Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
};

inline Color Lerp(Color from, Color to, float t) {
    return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
            from.a + (to.a - from.a) * t};
}
inline float Lerp(float from, float to, float t) { return from + (to - from) * t; }

// min is the lower left corner.
struct Rect {
    vec2 min{0}, max{0};

    vec2 Size() const { return max - min; }
    vec2 Center() const { return (min + max) * 0.5f; }
    bool Contains(vec2 point) const {
        return point.x >= min.x && point.x <= max.x && point.y >= min.y && point.y <= max.y;
    }
    bool Overlaps(const Rect& other) const {
        return min.x < other.max.x && other.min.x < max.x && min.y < other.max.y && other.min.y < max.y;
    }
    Rect Intersect(const Rect& other) const {
        Rect both{glm::max(min, other.min), glm::min(max, other.max)};
        both.max = glm::max(both.min, both.max);
        return both;
    }
};

// Distances from the four sides: padding, the corners of a nine-slice, a notch.
struct Insets {
    float left = 0, right = 0, top = 0, bottom = 0;

    vec2 Size() const { return {left + right, top + bottom}; }
    friend bool operator==(const Insets&, const Insets&) = default;
};
