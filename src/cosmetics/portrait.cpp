#include "cosmetics/portrait.h"

// Kinds are tried in this order, and the first picture found wins.
SpriteRef PortraitOf(std::string_view deravName) {
    for (auto* kind : {"pet-", "ally-", "enemy-"})
        if (auto* picture = Sprites::Find(kind + std::string(deravName))) return picture;
    return {};
}
