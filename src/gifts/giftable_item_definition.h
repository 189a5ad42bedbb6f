// Something to be given away: how much of what. Data files and saves write it in place:
//
//     {"rewardType": "resource", "itemId": "Wood", "amount": 20}
#pragma once

#include "engine/draw/texture.h"
#include "engine/text/texts.h"

struct GiftableItemDefinition {
    std::string rewardType; // "coin", "resource", "stylist" (a skin), "character" (a class) or "pets"
    std::string itemId;     // which resource, skin, class or pet
    int amount = 1;         // of gold and resources

    struct View {
        SpriteRef sprite;
        Color tint;
        LocalizedText name; // none for what the game doesn't know
    };
    View Look() const; // for whoever shows or promises it

    REFLECTED(GiftableItemDefinition)
};
