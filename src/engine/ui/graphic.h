// Graphic: base of the components that draw in the interface (Image, Label) and that a finger can hit.
#pragma once

#include "engine/draw/draw.h"
#include "engine/object.h"

class Canvas;

// Something drawn in the rectangle of its object: an image, a label, a texture. A canvas
// above it draws it, children over their parents, later siblings over earlier ones.
class Graphic : public Component {
public:
    REFLECTED(Graphic)

    Color color;               // a tint; above 1 it brightens
    bool raycastTarget = true; // a finger hits it and nothing behind it

    // From its object to screen units: what it draws with.
    mat4 ScreenMatrix() const;

    // alpha: of the canvas groups above.
    virtual void DrawGraphic(float alpha) = 0;
    virtual bool Hits(vec2 screenPoint) const; // its rectangle, unless it knows better

    // What layouts ask: the size that it would like; 0 for no wish.
    virtual vec2 PreferredSize() const { return vec2(0); }

private:
    friend class WorldCanvas;
    static inline const mat4* worldToScreen = nullptr; // none where the interface is its own world
};
