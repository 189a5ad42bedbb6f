#include "arena/arena_economy_so.h"

REFLECTION_TYPE(ArenaEconomySO, Definition, arenaItemCosts, ArenaTrashValue, ArenaUpgradeValue)

const ArenaEconomySO& ArenaEconomySO::Get() {
    static const auto economy = Definitions::Find<ArenaEconomySO>("ArenaEconomy");
    if (!economy) throw std::runtime_error("no ArenaEconomy");
    return *economy;
}
