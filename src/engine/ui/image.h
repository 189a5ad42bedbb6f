// Pictures of the interface.
#pragma once

#include "engine/draw/material.h"
#include "engine/ui/graphic.h"

// A sprite in the rectangle of its object. Without a sprite the rectangle has a plain colour.
class Image : public Graphic {
public:
    REFLECTED_TYPE(Image)

    SpriteRef sprite;
    bool sliced = false;         // its corners keep their size; a piece lower than its source scales them down
    float borderScale = 1;       // of the corners
    bool preserveAspect = false; // fits into the rectangle rather than filling it

    // How much of it is shown; counts from 0 to 1, whatever it is set to. A sliced bar is
    // shortened, so that it keeps its round end.
    float fillAmount = 1;
    FillWay fillWay = FillWay::Horizontal;
    bool fillReversed = false; // from the right, from the top, against the clock

    Look look; // greyed, covered, blended ...; comes on top of the colour
    Shared<Material> material;
    NamedValues values; // "_Color", above 1 towards white, and "_ColorAlpha"; on top of all that

    // For a while, as a pressed button does; none: its own sprite again.
    void ShowInstead(const Sprite* other) { instead = other; }
    const Sprite* Shown() const;

    void DrawGraphic(float alpha) override;
    vec2 PreferredSize() const override;

private:
    const Sprite* instead = nullptr;

    Rect Area() const; // that the whole picture covers
};
extern template const ValueType typeOfValue<Ref<Image>>;
