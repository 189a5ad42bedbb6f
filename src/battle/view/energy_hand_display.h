// The area of a hand on the screen. Two taps enlarge it, or make it small again.
#pragma once

#include "engine/ui/pointer.h"

class EnergyHandDisplay : public Component, public Pressable {
public:
    REFLECTED_TYPE(EnergyHandDisplay)

    Event<> OnDisplay; // tapped twice

    void ExpandHand(bool expand);
    void OnPointerDown(PointerEvent& event) override;

protected:
    void Awake() override;

private:
    float maxHeight = 1000; // between what lies above and below it
    vec2 startingSizeDelta{0};
    double lastTap = -1; // in real seconds
};
