/*
 * Reports a double tap through OnDisplay and resizes the hand's area when told to; whoever listens
 * decides between large and small.
 */
#include "battle/view/energy_hand_display.h"

#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/time.h"

REFLECTION_TYPE(EnergyHandDisplay, Component, maxHeight)

void EnergyHandDisplay::Awake() { startingSizeDelta = GetObject().GetRect()->SizeDelta(); }

void EnergyHandDisplay::OnPointerDown(PointerEvent&) {
    constexpr double together = 0.25;
    bool second = Clock::unscaledTime - lastTap < together;
    lastTap = Clock::unscaledTime;
    if (second) OnDisplay.Raise();
}

void EnergyHandDisplay::ExpandHand(bool expand) {
    Tween::CompleteAll(this);
    constexpr float edge = 12;
    vec2 room{Screen::Size().x - 2 * edge, maxHeight}; // every energy stays in reach
    // Measured from the starting size, so repeated calls don't add up. A width of 1000 would grow
    // to 1400, but a screen 1080 wide allows 1056.
    Tween::Size(this, glm::min(startingSizeDelta * (expand ? 1.4f : 1.f), room), 0.5f).Ease(Ease::OutSine);
}
