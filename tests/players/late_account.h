// What somebody has after a year of play: every screen is as full as it can get.
#pragma once

#include "core/run_kind.h"
#include "engine/random.h"

void MakeAccountLate(SeededRandom& chance); // all classes, lands, pets and clothes, a full book and a full hall
void MakeHeroLate(PlayerStateData& hero, SeededRandom& chance); // 20 perks, 15 curses, full bags
