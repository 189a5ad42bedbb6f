// Maps each PlayerClass to the flag of the GameState that says it is unlocked.
#pragma once

#include "core/common_types.h"

class GameState;

// None for classes that nobody has to unlock.
bool* ClassUnlockFlag(GameState& account, PlayerClass playerClass);
