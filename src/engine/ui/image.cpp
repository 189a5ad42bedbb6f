#include "engine/ui/image.h"

REFLECTION_TYPE(Image, Graphic, sprite, sliced, borderScale, preserveAspect, fill, fillAmount, fillReversed, look)

Rect Image::Area() const {
    Rect rect = GetObject().GetRect()->LocalRect();
    auto* sprite = Shown();
    if (!preserveAspect || !sprite || sprite->size.x <= 0 || sprite->size.y <= 0) return rect;
    vec2 room = rect.Size(), share = room / sprite->size;
    vec2 half = sprite->size * std::min(share.x, share.y) * 0.5f;
    return {rect.Center() - half, rect.Center() + half};
}

void Image::DrawGraphic(float alpha) {
    Look shown = look;
    shown.tint = look.tint * color;
    shown.tint.a *= alpha;
    float amount = fill == ImageFill::None ? 1 : std::clamp(fillAmount, 0.f, 1.f);
    if (amount <= 0 || shown.tint.a <= 0) return;
    Rect area = Area();
    auto& matrix = GetTransform().Matrix();
    if (amount < 1 && (!sliced || fill == ImageFill::Radial)) {
        auto way = fill == ImageFill::Horizontal ? FillWay::Horizontal
                   : fill == ImageFill::Vertical ? FillWay::Vertical
                                                 : FillWay::Radial;
        return Draw::Filled(Shown(), shown, matrix, area, {way, amount, fillReversed}, sliced, borderScale);
    }
    if (amount < 1) {
        // A bar with round ends is shortened, never below the length of its two ends.
        int axis = fill == ImageFill::Horizontal ? 0 : 1;
        vec2 size = area.Size();
        float length = std::max(std::min(size.x, size.y), size[axis] * amount);
        if (fillReversed) area.min[axis] = area.max[axis] - length;
        else area.max[axis] = area.min[axis] + length;
    }
    Draw::Picture(Shown(), shown, matrix, area, sliced, borderScale);
}

vec2 Image::PreferredSize() const { return sprite ? sprite->size : vec2(0); }

void Image::SetValue(std::string_view name, Color value) {
    if (name == "_Color") look.tint = value;
    else throw std::invalid_argument("an image has no colour " + std::string(name));
}

void Image::SetValue(std::string_view name, float value) {
    if (name == "_ColorAlpha") look.tint.a = value;
    else throw std::invalid_argument("an image has no value " + std::string(name));
}
