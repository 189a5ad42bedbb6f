// What benchmarks share that play whole runs to balance the game.
#pragma once

#include <string>

// The account of somebody who has just opened that zone: all that the town hall and the armory sell for less gold than
// the way there has been bought, and nothing else.
void BuyAllBefore(const std::string& zone);

// What a run takes by hand.
float MinutesOf(int battles, int turns);

int FromEnvironment(const char* name, int otherwise);

void ClearTheTitleAway(); // whoever plays whole runs without pictures has no use for it
