// Amounts of gathered resources, by the name of their definition.
#pragma once

#include "engine/reflect.h"

class ResourceDefinition;

struct ResourceAmountData {
    std::string resourceType;
    float amount = 0;

    REFLECTED(ResourceAmountData)
};

class ResourcesData {
public:
    std::vector<ResourceAmountData>& ResourcesMap() { return resourcesMap; }
    const std::vector<ResourceAmountData>& ResourcesMap() const { return resourcesMap; }

    float GetAmount(const ResourceDefinition& resource);
    void Add(const ResourceDefinition& resource, float amount); // tells the quests, also of what doesn't fit
    void Remove(const ResourceDefinition& resource, float amount);
    bool CanAfford(const ResourceDefinition& resource, float amount);
    void Transfer(ResourcesData& resourcesData); // takes all that the other one has
    void Reset();

    REFLECTED(ResourcesData)

private:
    ResourceAmountData& Entry(const std::string& name);
    std::vector<ResourceAmountData> resourcesMap;
};
