// View: a camera's projection of the world for one frame. Renderers draw into it.
#pragma once

#include "engine/draw/draw.h"

// A corner of a flat piece of the world.
struct WorldVertex {
    vec3 position{0};
    vec2 uv{0};
    Color color;
    float grey = 0;
};

class View {
public:
    // To screen units times w; z becomes the distance along the forward axis.
    mat4 matrix{1};
    vec3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1}; // of the eye
    float alpha = 1;
    bool hasAir = false; // ambient light and fog are seen; not in the interface
    float ownLight = 0;  // of what is drawn: how little the ambient light changes it

    // How large a world unit is at some place, in pixels; 0 behind the eye.
    float PixelsPerUnit(vec3 at) const;
    float Distance(vec3 at) const { return (matrix * vec4(at, 1)).z; }

    // A flat picture. Large ones are cut up, so that perspective doesn't bend them.
    void Quad(const Texture* texture, const Look& look, const vec3 (&corners)[4], const Rect& uv) const;
    // Each corner has its own colour, and fog by its own distance.
    void Mesh(const Texture* texture, const Look& look, const std::vector<WorldVertex>& vertices,
              const std::vector<int>& indices) const;
};

// The air between the eye and things, and the light that falls on them.
struct Air {
    Color ambient;
    bool fog = false;
    Color fogColor;
    float fogStart = 0, fogEnd = 100; // distances: none, and nothing but fog
    REFLECTED(Air)

    static Air& Now(); // of the world that is shown
    Color LightOn(float ownLight) const { return Lerp(ambient, Color(), ownLight).WithAlpha(1); }
    float Darkness() const; // 0 by day, 1 at midnight
    float FogAt(float distance) const;
};

// What shines in a picture by night, in the same rectangle; or none.
const Sprite* LightsOf(const Sprite& picture);
