// What can be gathered: wood, stone and what the refinery makes of them.
#pragma once

#include "core/resources_data.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"

enum class ResourceType { GACHA, WOOD, WOODENPLANKS, STONE, STONEBRICKS };
REFLECT_ENUM(ResourceType, GACHA, WOOD, WOODENPLANKS, STONE, STONEBRICKS)

class ResourceDefinition : public Definition {
public:
    REFLECTED_TYPE(ResourceDefinition)

    ResourceType resourceType = ResourceType::GACHA;
    SpriteRef image;
    Color imageTint; // icons are white
    LocalizedText resourceName;
    TemplateRef mapTileParticle; // effect on a tile that holds it
    bool showInTally = false;
    bool showInTown = false;
    float sellValue = 0; // coins for one

    virtual bool Unlocked() const { return true; }
    float PlayerStateAmount() const; // in the current run
    float GameStateAmount() const;   // banked
};

// Exists once the refinery is built.
class RefinedResourceDefinition : public ResourceDefinition {
public:
    REFLECTED_TYPE(RefinedResourceDefinition)
    bool Unlocked() const override;
};

// An amount of one resource: a price or a reward.
struct ResourceRequirement {
    Shared<ResourceDefinition> resourceDefinition;
    float quantity = 0;

    REFLECTED(ResourceRequirement)
};
