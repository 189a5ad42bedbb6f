// What things cost in the arena.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"

class ArenaEconomySO : public Definition {
public:
    REFLECTED_TYPE(ArenaEconomySO)

    static const ArenaEconomySO& Get(); // "ArenaEconomy"; throws when its file is missing

    std::vector<int> arenaItemCosts, ArenaTrashValue, ArenaUpgradeValue; // by Rarity

    int GetItemCost(Rarity rarity) const { return arenaItemCosts.at(size_t(rarity)); }
    int GetTrashValue(Rarity rarity) const { return ArenaTrashValue.at(size_t(rarity)); }
    int GetUpgradeValue(Rarity rarity) const { return ArenaUpgradeValue.at(size_t(rarity)); }
};
