// The game's own server, for the signed-in player.
#pragma once

#include <string>

#include "engine/reflect.h"
#include "engine/task.h"

class Backend {
public:
    virtual ~Backend() = default;

    // "GetDate", "GetArenaOpponentsByPlayerID", "ClaimGifts" ...
    virtual Task<Json> Call(std::string function, Json arguments) = 0;

    virtual Task<std::string> DailySeed() = 0; // the same for every player during a UTC day
};
