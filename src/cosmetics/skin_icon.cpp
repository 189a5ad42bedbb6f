#include "cosmetics/skin_icon.h"

#include "cosmetics/skin_item.h"
#include "engine/palette.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(SkinIcon, Component, layers, shape, pattern, eyes)

void SkinIcon::Show(const SkinItem& skin, int style) {
    bool isBody = skin.category == SkinItemCategory::Body, isColor = skin.category == SkinItemCategory::Body_Color;
    isWorn = !isBody && !isColor;
    static const SpriteRef nothing("icon:cancel"), slime("slime-body"), calm("eyes-calm");
    shape->sprite = isColor ? slime : skin.sprite ? skin.sprite : nothing;
    color = isColor ? skin.color : isBody ? Palette::Get("Mannequin") : skin.sprite ? Color() : Palette::Get("Locked");
    pattern->sprite = isColor ? skin.sprite : skin.DyedPart(style);
    pattern->GetObject().SetActive(bool(pattern->sprite));
    patternColor = skin.ColorOfStyle(style);
    eyes->GetObject().SetActive(isBody);
    auto* own = Sprites::Find(skin.sprite.Name() + "-eyes-calm");
    eyes->sprite = own ? own : calm;
    Fit(*shape, isColor || skin.sprite ? 1 : 0.6f);
    SetDark(false);
}

void SkinIcon::SetDark(bool isDark) {
    auto shade = isDark ? Palette::Get("Locked") : Color();
    shape->color = color * shade;
    pattern->color = patternColor * shade;
    eyes->color = shade;
    // Much that is worn is dark by itself, and would vanish on a dark tile: it is shown as a light shape.
    shape->look.cover = Palette::Get("SoftText").WithAlpha(isDark && isWorn ? 0.55f : 0);
}

// Pictures of clothes are as large as the slime that wears them: what is empty in them stays outside.
void SkinIcon::Fit(const Image& picture, float share) {
    Rect drawn = picture.sprite->Inner();
    vec2 whole = picture.sprite->size, room = GetObject().GetRect()->LocalRect().Size() / (drawn.Size() * whole);
    vec2 size = whole * (std::min(room.x, room.y) * share);
    layers->SetSize(size);
    layers->SetAnchoredPosition((vec2(0.5f) - (drawn.min + drawn.max) * 0.5f) * size);
}
