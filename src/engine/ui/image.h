// Pictures of the interface.
#pragma once

#include "engine/ui/graphic.h"

enum class ImageFill { None, Horizontal, Vertical, Radial };
REFLECT_ENUM(ImageFill, None, Horizontal, Vertical, Radial)

// A sprite in the rectangle of its object. Without a sprite the rectangle has a plain colour.
class Image : public Graphic {
public:
    REFLECTED_TYPE(Image)

    SpriteRef sprite;
    bool sliced = false;         // its corners keep their size; a piece lower than its source scales them down
    float borderScale = 1;       // of the corners
    bool preserveAspect = false; // fits into the rectangle rather than filling it

    ImageFill fill = ImageFill::None;
    float fillAmount = 1;      // counts from 0 to 1, whatever it is set to
    bool fillReversed = false; // from the right, from the top, against the clock

    Look look; // greyed, whitened, blended ...; its tint comes on top of the colour

    // The same by name: _Color (the look's tint, above 1 it glows towards white), _ColorAlpha.
    void SetValue(std::string_view name, float value);
    void SetValue(std::string_view name, Color value);

    // For a while, as a pressed button does; none: its own sprite again.
    void ShowInstead(const Sprite* other) { instead = other; }
    const Sprite* Shown() const { return instead ? instead : sprite.Get(); }

    void DrawGraphic(float alpha) override;
    vec2 PreferredSize() const override;

private:
    const Sprite* instead = nullptr;

    Rect Area() const; // that the whole picture covers
};
