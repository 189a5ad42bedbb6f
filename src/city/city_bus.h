// Where panels and dialogs of the city tell each other what has changed. Outside the city, where one of them is
// opened alone, it is the game's own bus.
#pragma once

#include "core/game_event_system.h"

GameEventSystem& CityBus();
