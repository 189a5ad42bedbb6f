// Account(), the GameState that is being played, and the Conditions that test one of its fields.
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

// A kind of which data files know no more than the name. In a .cpp:
//     ANSWERS(CityArmoryFeature, CityFeatureDefinition, Unlocked, TownHall().isArmoryUnlocked())
#define ANSWERS(Kind, Base, Question, answer)             \
    class Kind : public Base {                            \
        REFLECT_TYPE(Kind, Base)                          \
        bool Question() const override { return answer; } \
    };
