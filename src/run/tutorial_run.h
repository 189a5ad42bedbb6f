// The first adventure of every player: a hero of its own, on its own map.
#pragma once

#include "core/player_state_data.h"

void StartTutorialRun(const std::string& seed);
