// Labels, images and bars that stand in the world: numbers that rise from a fighter, a name over a door.
#pragma once

#include "engine/draw/renderer.h"

// Cameras draw the graphics of its object and below it, in the order of the tree. One unit of the
// interface is one of the world: the object's scale makes it as small as it should be. Fingers
// don't reach it; what can be touched in the world has a collider.
class WorldCanvas : public Renderer {
public:
    REFLECTED_TYPE(WorldCanvas)

    bool facesCamera = true; // or is turned as its object is

    void Draw(const View& view) override;

private:
    static void DrawTree(const Object& object, float alpha);
};
