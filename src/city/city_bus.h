// The event bus for the city's panels and dialogs: the city scene's, or the persistent one outside the city.
#pragma once

#include "core/game_event_system.h"

GameEventSystem& CityBus();
