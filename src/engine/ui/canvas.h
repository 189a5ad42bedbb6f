// Canvas: the root of a tree of interface objects. It decides their scale and the order in which they are drawn.
#pragma once

#include "engine/ui/graphic.h"

// Draws the graphics below it. One that has no canvas above it fills the screen: a unit of
// the interface is a screen unit, (0, 0) the lower left corner, so that a position in the
// world of an interface object is a point of the screen.
class Canvas : public Component {
public:
    REFLECTED_TYPE(Canvas)

    // Canvases with a higher order lie in front; among equals the later one in the tree.
    int order = 0;
    bool overrideSorting = false; // below another canvas: lies at its own order, not within that one

    static void DrawAll(int lowestOrder); // those of the screen, back to front

    struct Hit {
        Graphic* graphic;
        Object* object;
        Canvas* canvas; // the nearest above it
    };
    // Everything a finger touches at this point, front to back. What is clipped away, is no
    // raycastTarget or lies in a group that lets rays through isn't hit.
    static std::vector<Hit> Raycast(vec2 screenPoint);

    // What lies in front of all of this object and keeps every finger off it, or off the whole screen where none is
    // given: a dialog's veil, an open panel ...; or none. But for what lies below another object.
    static Object* Cover(const Object* object, const Object* except = nullptr);

    static void FitToScreen(); // all of them, after the screen has changed its shape

protected:
    void Awake() override;
};

// Keeps its rectangle within what notches and round corners leave of the screen.
class SafeArea : public Component {
public:
    REFLECTED_TYPE(SafeArea)

    void Fit();

protected:
    void Awake() override { Fit(); }
};
