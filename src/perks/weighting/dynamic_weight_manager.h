// Offers perks: those that suit the hero's build come up more often.
#pragma once

#include "engine/definition.h"

class Perk;
class SeededRandom;

class DynamicWeightManager {
public:
    // One of them, by their weights for the hero who is playing. There must be one.
    static Shared<Perk> GetRandomPerk(const std::vector<Shared<Perk>>& possiblePerks, SeededRandom& random);

    // For authors: offers the hero a thousand perks and logs how often each came up, the rarest first.
    static void DebugRandomPerkWeights();
};
