// The colour of a life bar that is so full: from one colour over the second to the third.
#pragma once

#include <algorithm>

#include "engine/math.h"

inline Color LifeColor(float share, const Color& empty, const Color& half, const Color& full) {
    return share < 0.5f ? Lerp(empty, half, std::max(share * 2, 0.f)) : Lerp(half, full, std::min(share * 2 - 1, 1.f));
}
