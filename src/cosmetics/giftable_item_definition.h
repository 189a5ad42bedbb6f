// One thing that a gift dialog reveals.
#pragma once

#include "engine/definition.h"
#include "engine/draw/texture.h"

class ResourceDefinition;

class GiftableItemDefinition : public Definition {
public:
    REFLECTED_TYPE(GiftableItemDefinition)

    SpriteRef sprite;
    std::string itemId; // of a resource, skin, class or pet
    Shared<ResourceDefinition> resourceDefinition;
    std::string rewardType; // "resource", "coin", "stylist", "character" or "pets"
    int amount = 0;
};
