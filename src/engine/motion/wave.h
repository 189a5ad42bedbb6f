// Periodic values for endless motion, such as bobbing, by the game's clock.
#pragma once

#include <cmath>
#include <numbers>

#include "engine/time.h"

// From -1 to 1, so many times a second; phase: in radians, how far ahead it is.
inline float Wave(double frequency, float phase = 0) {
    float turn = float(std::fmod(Clock::time * frequency, 1.0)); // exact after hours, too
    return std::sin(turn * 2 * std::numbers::pi_v<float> + phase);
}
