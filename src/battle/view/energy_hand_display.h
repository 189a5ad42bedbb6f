// The area of a hand on the screen, as its rules see it. Two taps enlarge it, or make it small again.
#pragma once

#include "engine/object.h"

class EnergyHandDisplay : public Component {
public:
    Event<> OnDisplay; // tapped twice
    virtual void ExpandHand(bool expand) = 0;
};
