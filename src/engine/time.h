// The game's clock. Tasks, tweens, animations and particles follow it, so that a test can
// run an hour of play in seconds.
#pragma once

namespace Clock {

inline float deltaTime = 0;         // length of this frame, scaled, as the game sees it
inline float unscaledDeltaTime = 0; // the same without the time scale
inline double time = 0;             // scaled game time since the start
inline double unscaledTime = 0;
inline float timeScale = 1;
inline long frame = 0;

inline float fixedStep = 0.02f; // of scaled game time, between two FixedUpdates

} // namespace Clock
