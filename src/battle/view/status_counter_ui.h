// A number that pops out of a fighter and floats away: health or shield, won or lost. Or a word.
#pragma once

#include "engine/object.h"

class Animator;
class Label;

class StatusCounterUI : public Component {
public:
    REFLECTED_TYPE(StatusCounterUI)

    // effectiveness: of the hit's element, 1 for a common one.
    void Setup(float amount, bool isPositive, float effectiveness, bool shield);
    void Say(const std::string& word);

private:
    void Rise(const std::string& text, bool pops);

    Color negativeStatusColor, positiveStatusColor, negativeShieldStatusColor, positiveShieldStatusColor,
        effectiveStatusColor, uneffectiveStatusColor;
    Ref<Animator> anim;
    Ref<Label> label;
    std::vector<vec2> offsetPositions{{0, 0}, {40, 40}, {-40, -40}, {40, -40}, {-40, 40}};
    static inline int lastOffset = 0; // of all of them: numbers in a row never cover each other
};
