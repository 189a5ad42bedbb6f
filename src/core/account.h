// Account(), the GameState that is being played.
#pragma once

#include <stdexcept>

#include "core/game_manager.h"
#include "core/game_state.h"

// Throws before it is loaded.
inline GameState& Account() {
    auto* account = Game().CurrentGameState();
    if (!account) throw std::logic_error("asked for the account before it was loaded");
    return *account;
}
inline TownHallUpgrades& TownHall() { return Account().TownHallUpgrades; }
