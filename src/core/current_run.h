// The hero of the run that is being played, live and as his record: always one and the same hero, on the map, in the
// arena's shop, in a riddle and on the tally. In the city he is the story's, while that run is under way. Both throw
// where there is none; who may be asked without one looks at Game().playerState first.
//
// Never the copy that a battle is fought with: for that, see GameManager::RealCurrentPlayerState.
#pragma once

#include <stdexcept>

#include "core/game_manager.h"
#include "core/player_state.h"

inline PlayerState& Hero() {
    auto& hero = Game().playerState;
    if (!hero) throw std::logic_error("asked for the hero while no run is played");
    return *hero;
}
inline PlayerStateData& Record() { return *Hero().record; }

// Where he is; throws once his run has ended.
inline const ZoneDefinition& CurrentZone() {
    auto zone = Game().CurrentZoneDefinition();
    if (!zone) throw std::logic_error("asked for the zone while no run is played");
    return *zone;
}
