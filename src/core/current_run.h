// The run in progress, for whatever only happens during one. A battle plays on a copy: its hero is the
// BattleManager's.
#pragma once

#include "core/game_manager.h"
#include "core/player_state.h"

inline PlayerState& Hero() { return *Game().playerState; }
inline PlayerStateData& Record() { return *Game().CurrentPlayerState(); }
