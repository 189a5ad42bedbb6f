/*
 * Loads the arena's price list and works out the price of an energy from the hero's deck.
 */
#include "arena/arena_economy_so.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/player_state.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"

REFLECTION(ArenaExpCost, void, Exp, Cost)
REFLECTION(ArenaEnergyUpgradeCost, void, baseCost, Cooldown, extraCost)
REFLECTION_TYPE(ArenaEconomySO, Definition, GoldPerRoundWon, GoldPerRound, arenaItemCosts, arenaExpCosts,
                ArenaEnergyUpgradeCost, ArenaHPUpgradeCost, ArenaTrashValue, ArenaUpgradeValue, itemRarityWeightedList,
                allItemsInArena, allArenaPerks, allEnemiesForNecro, soulsExtraHealth, necronomicon)

const ArenaEconomySO& ArenaEconomySO::Get() {
    // Looked up on the first call and kept; a missing definition stays missing, and each later
    // call throws as well.
    static const auto economy = Definitions::Find<ArenaEconomySO>("ArenaEconomy");
    if (!economy) throw std::runtime_error("no ArenaEconomy");
    return *economy;
}

int ArenaEconomySO::GetEnergyCost(const PlayerState& playerState, EnergyType type) const {
    auto& [base, step, extra] = ArenaEnergyUpgradeCost;
    auto& deck = playerState.baseStats.EnergyDeckStored;
    // The division drops the rest: with base 2, step 3 and extra 1, seven energies of the colour
    // make 2 + 1 * 2 = 4. A step of 0 leaves the base price.
    return base + (step > 0 ? extra * (int(std::count(deck.begin(), deck.end(), type)) / step) : 0);
}
