// The colour of a life bar for a given share of health, blended from three colours.
#pragma once

#include <algorithm>

#include "engine/math.h"

inline Color LifeColor(float share, const Color& empty, const Color& half, const Color& full) {
    return share < 0.5f ? Lerp(empty, half, std::max(share * 2, 0.f)) : Lerp(half, full, std::min(share * 2 - 1, 1.f));
}
