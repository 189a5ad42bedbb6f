// Recognises strokes across the screen: "UP", then "LEFT" ... Its owner asks it every frame. Nothing in the
// game uses this yet.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/math.h"

class TouchSwipeHandler {
public:
    using Pattern = std::vector<std::string>; // of "UP", "DOWN", "LEFT" and "RIGHT"

    void AddPattern(Pattern pattern, std::function<void()> callback);
    void SetLeftAreaStartingX(); // only strokes that begin at the left edge count

    void CheckSwipePattern();

private:
    void Classify(vec2 stroke);

    struct Known {
        Pattern pattern;
        std::function<void()> callback;
    };
    std::vector<Known> patterns;
    Pattern directions; // of the last strokes
    float cooldown = 0;
    float startLimit = std::numeric_limits<float>::max();
    vec2 start{0};
};
