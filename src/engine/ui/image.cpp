/*
 * Works out a picture's look, tint and area and hands them to Draw::Filled; Shown picks the sprite
 * for that, for the kept aspect and for the preferred size.
 */
#include "engine/ui/image.h"

REFLECTION_TYPE(Image, Graphic, sprite, sliced, borderScale, preserveAspect, fillAmount, fillWay, fillReversed, look,
                material, values)

const Sprite* Image::Shown() const {
    if (instead) return instead;
    return material && material->sprite ? material->sprite.Get() : sprite.Get();
}

Rect Image::Area() const {
    Rect rect = GetObject().GetRect()->LocalRect();
    auto* shown = Shown();
    if (!preserveAspect || !shown || shown->size.x <= 0 || shown->size.y <= 0) return rect;
    vec2 room = rect.Size() / shown->size;
    // The smaller ratio wins: a 100x50 sprite in a room of 300x100 gets scale 2 and covers
    // 200x100, centred.
    vec2 half = shown->size * std::min(room.x, room.y) * 0.5f;
    return {rect.Center() - half, rect.Center() + half};
}

void Image::DrawGraphic(float alpha) {
    Look shown = material ? material->Apply(look) : look;
    shown.tint = shown.tint * color;
    shown.tint.a *= alpha;
    if (auto* tint = values.Find("_Color")) shown.tint = shown.tint * Color{tint->r, tint->g, tint->b, tint->a};
    if (auto* opacity = values.Find("_ColorAlpha")) shown.tint.a *= opacity->x;
    float amount = std::clamp(fillAmount, 0.f, 1.f);
    if (amount <= 0 || shown.tint.a <= 0) return;
    Rect area = Area();
    if (amount < 1 && sliced && fillWay != FillWay::Radial) {
        int axis = fillWay == FillWay::Horizontal ? 0 : 1;
        vec2 size = area.Size();
        // The bar gets no shorter than its thin side: 200x40 at 0.1 would be 20 long and stays 40.
        float length = std::max(std::min(size.x, size.y), size[axis] * amount);
        if (fillReversed) area.min[axis] = area.max[axis] - length;
        else area.max[axis] = area.min[axis] + length;
        // The area is already cut, so Draw::Filled must not take the amount off again.
        amount = 1;
    }
    Draw::Filled(Shown(), shown, ScreenMatrix(), area, {fillWay, amount, fillReversed}, sliced, borderScale);
}

vec2 Image::PreferredSize() const { return Shown() && !sliced ? Shown()->size : vec2(0); }

template const ValueType typeOfValue<Ref<Image>>;
