// Masks: clip the graphics below an object to a rectangle, or cut a hole into them.
#pragma once

#include "engine/ui/graphic.h"

// Graphics below it are drawn and touched only within its rectangle.
class Mask : public Component {
public:
    REFLECTED_TYPE(Mask)
};

// A colour over its whole rectangle but for a hole around a target: darkens a screen except
// for the one thing that matters. A finger reaches through the hole.
class HoleOverlay : public Graphic {
public:
    REFLECTED_TYPE(HoleOverlay)

    Ref<RectTransform> target; // none: no hole
    float margin = 16;         // between the target and the edge of the hole
    float radius = 40;         // of the hole's corners

    void DrawGraphic(float alpha) override;
    bool Hits(vec2 screenPoint) const override;

private:
    Rect Hole() const; // on the screen
};
