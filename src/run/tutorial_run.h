// The first adventure of every player: a hero of its own, on its own map.
#pragma once

#include "core/player_state_data.h"

// Becomes the current hero and the one of the story.
HeroRecord NewTutorialHero(const std::string& seed);
