// Cameras: what the world looks like from a point, on the screen or in a texture.
#pragma once

#include "engine/draw/view.h"
#include "engine/object.h"
#include "engine/rays.h"

// Looks along its object's forward axis.
class Camera : public Component {
public:
    REFLECTED_TYPE(Camera)

    // Both hold for a screen of 1920 units; a higher one shows more above and below.
    float fieldOfView = 60; // degrees from top to bottom
    float height = 10;      // of the picture in the world, when orthographic
    bool orthographic = false;

    int depth = 0;                   // those with a lower one are drawn first
    std::vector<std::string> layers; // that it sees; none named: all but "UI"
    bool clears = true;              // paints its background first; an upper camera may leave what is there
    Color background = Color::Hex(0x8FD3F4);

    // Draws into a texture instead of the screen: every frame while it is active, or once, now.
    void SetTarget(std::shared_ptr<Texture> texture) { target = std::move(texture); }
    const std::shared_ptr<Texture>& Target() const { return target; }
    void Render();

    // Screen units, as fingers have them; of a texture its pixels, from the lower left corner.
    vec2 ToScreen(vec3 world) const;
    Ray RayThrough(vec2 screen) const;

    static Camera* Main();      // the first active one that draws on the screen; or none
    static void DrawAll();      // on the screen, which is being drawn
    static void DrawTextures(); // all others; before the screen

private:
    vec2 PictureSize() const;
    View Look() const;
    void DrawWorld() const;

    std::shared_ptr<Texture> target;
};
