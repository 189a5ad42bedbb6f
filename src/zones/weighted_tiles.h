// What may stand on the tiles of a map: entries of the weighted lists of zones.
#pragma once

#include "core/weighted_list.h"
#include "engine/definition.h"

class EnemyAIBase;
class MapEventAsset;
class ResourceDefinition;

// Both ends are included.
struct RangeValue {
    int min = 0, max = 0;

    int CalculateAmount(SeededRandom& random) const { return random.Next(min, max + 1); }

    REFLECTED(RangeValue)
};

// The lead enemy of an encounter, or a companion.
struct WeightedEncounterTile {
    Shared<EnemyAIBase> enemy;
    int companionCount = 0;
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedEncounterTile)
};
// A shop, a campfire, a chest ...
struct WeightedCustomTile {
    std::string customPopup; // name of its dialog
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedCustomTile)
};
struct WeightedEventTile {
    Shared<MapEventAsset> mapEvent;
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedEventTile)
};

struct ResourceRandomQuantity {
    Shared<ResourceDefinition> resourceDefinition;
    RangeValue amountRange;

    REFLECTED(ResourceRandomQuantity)
};
struct WeightedResourceTile {
    ResourceRandomQuantity customPopup;
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedResourceTile)
};
