/*
 * Finds a character's sprite by trying kind prefixes in a fixed order, and blends a life bar's
 * color from three palette entries.
 */
#include "core/character_looks.h"

#include "engine/palette.h"

SpriteRef PictureOf(const std::string& name) {
    for (auto* kind : {"enemy-", "pet-", "ally-"})
        if (Sprites::Find(kind + name)) return SpriteRef(kind + name);
    return {};
}

Color LifeColor(float share) {
    auto half = Palette::Get("LifeHalf");
    // A share of 0.75 gives halfway between LifeHalf and LifeFull; shares outside 0 to 1 stay at
    // the end colors.
    return share >= 0.5f ? Lerp(half, Palette::Get("LifeFull"), std::min(1.f, (share - 0.5f) * 2))
                         : Lerp(Palette::Get("LifeEmpty"), half, std::max(0.f, share * 2));
}
