// Chances of rarities: of a chest's items, a shop's, a tower floor's curses.
#pragma once

#include "core/weighted_list.h"

struct WeightedRarity {
    Rarity rarity = Rarity::COMMON;
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedRarity)
};

using WeightedListList = std::vector<WeightedList<WeightedRarity>>; // by map level; the last one serves all later ones
