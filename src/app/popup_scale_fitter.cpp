/*
 * Shrinks a dialog once the screen's width exceeds half its height, checking with each update
 * whether the aspect has changed.
 */
#include "app/popup_scale_fitter.h"

#include "engine/draw/screen.h"

REFLECTION_TYPE(PopupScaleFitter, Component, extraScaleFactor)

void PopupScaleFitter::Update() {
    vec2 screen = Screen::Size();
    if (screen.x / screen.y != fittedAspect) ScaleToFitScreen();
}

void PopupScaleFitter::ScaleToFitScreen() {
    constexpr float widest = 0.5f; // that needs no fitting
    vec2 screen = Screen::Size();
    fittedAspect = screen.x / screen.y;
    // On a square screen the aspect is 1, which gives 0.5 times extraScaleFactor.
    if (fittedAspect > widest) GetTransform().SetLocalScale(widest / fittedAspect * extraScaleFactor);
}
