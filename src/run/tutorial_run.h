// The first adventure of every player: a hero of its own, on its own map. It pays and counts once: whoever comes back
// to it just learns.
#pragma once

#include "core/player_state_data.h"

constexpr const char* SEED_TO_LEARN_AGAIN = "123"; // the first time has one of its own

void StartTutorialRun(const std::string& seed);
