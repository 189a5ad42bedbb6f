// What a player has bought in the city, for runs and careers that are played to balance the game.
#pragma once

#include <string>

namespace Purchases {

// The account of somebody who has just opened that zone: all that the town hall and the armory sell for less gold than
// the way there has been bought, and nothing else.
void MadeBefore(const std::string& zone);

} // namespace Purchases
