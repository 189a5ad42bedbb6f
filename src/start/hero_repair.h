// Mends the record of a hero whose run goes on, so that it can be played, or at least given up. AccountRepair finds the
// heroes and drops those who can't be mended.
#pragma once

#include "core/run_kind.h"

struct ArenaState;
struct TowerState;

// The hero's class must be one that the game knows. Those that answer say whether the run can go on.
namespace HeroRepair {

bool MendRunInALand(PlayerStateData& hero, RunKind kind); // the story's, the day's, or one by a seed
void MendClimb(TowerState& tower);
bool MendArenaRun(ArenaState& arena);

} // namespace HeroRepair
