// Finds the resources of the game by their names.
#pragma once

#include "core/resource_definition.h"

class ResourcesManager : public Referable {
public:
    ResourcesManager();                                            // throws when one of the five below is missing
    static ResourcesManager* Instance() { return instance.Get(); } // the last one made

    std::map<std::string, Shared<ResourceDefinition>> ResourcesMap;
    Shared<ResourceDefinition> woodDefinition, stoneDefinition, stoneBricksDefinition, woodenPlanksDefinition,
        gachaCoinDefinition;
    SpriteRef coinSprite;

    const Shared<ResourceDefinition>& GetResources(const std::string& resourceName) const; // throws when there is none

private:
    static inline Ref<ResourcesManager> instance;
};
