// Which mark of the account says that a class has come into town.
#pragma once

#include "core/common_types.h"

class GameState;

// None for classes that nobody has to unlock.
bool* ClassUnlockFlag(GameState& account, PlayerClass playerClass);
