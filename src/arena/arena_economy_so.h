// What the arena pays and asks for, and what can be had there.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "zones/weighted_rarity.h"

class EnemyAIBase;
class ItemScriptable;
class Perk;
class PlayerState;

struct ArenaExpCost {
    int Exp = 0, Cost = 0; // experience that one purchase brings, and its price

    REFLECTED(ArenaExpCost)
};

// An energy costs more with each Cooldown of its colour that the hero already has.
struct ArenaEnergyUpgradeCost {
    int baseCost = 0, Cooldown = 0, extraCost = 0;

    REFLECTED(ArenaEnergyUpgradeCost)
};

class ArenaEconomySO : public Definition {
public:
    REFLECTED_TYPE(ArenaEconomySO)

    static const ArenaEconomySO& Get(); // "ArenaEconomy"; throws when its file is missing

    static constexpr int HPPerUpgrade = 10;
    int GoldPerRoundWon = 200; // for the account, at the end of a run
    int GoldPerRound = 10;     // for the run, whether the round was won or lost

    // For lists by level: callers begin with 0 for the first; the last entry serves all later ones.
    int GetItemCost(Rarity rarity) const { return arenaItemCosts.at(size_t(rarity)); }
    int GetTrashValue(Rarity rarity) const { return ArenaTrashValue.at(size_t(rarity)); }
    int GetUpgradeValue(Rarity rarity) const { return ArenaUpgradeValue.at(size_t(rarity)); }
    const ArenaExpCost& GetExpCost(int level) const { return AtLevel(arenaExpCosts, level); }
    int GetHPUpgradeCost(int arenaHPLevel) const { return AtLevel(ArenaHPUpgradeCost, arenaHPLevel); }
    int GetEnergyCost(const PlayerState& playerState, EnergyType type) const;
    const WeightedList<WeightedRarity>& GetRarityWeightedList(int level) const {
        return AtLevel(itemRarityWeightedList, level);
    }

    std::vector<Shared<ItemScriptable>> allItemsInArena;
    std::vector<Shared<Perk>> allArenaPerks;             // nothing that only helps on a map
    std::vector<Shared<EnemyAIBase>> allEnemiesForNecro; // whom the Necromancer may invite
    float soulsExtraHealth = 0;                          // as much as their own guests gain
    Shared<ItemScriptable> necronomicon;                 // the book that this class begins with

private:
    template <class T> static const T& AtLevel(const std::vector<T>& list, int level) {
        return list.at(size_t(std::clamp(level, 0, int(list.size()) - 1)));
    }

    std::vector<int> arenaItemCosts, ArenaTrashValue, ArenaUpgradeValue; // by Rarity
    std::vector<ArenaExpCost> arenaExpCosts;
    ::ArenaEnergyUpgradeCost ArenaEnergyUpgradeCost;
    std::vector<int> ArenaHPUpgradeCost; // of the first, the second ...
    WeightedListList itemRarityWeightedList;
};
