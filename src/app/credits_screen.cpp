/*
 * Moves its rect upwards by scrollSpeed and returns to the previous scene at the end height or on
 * the skip button, whichever comes first.
 */
#include "app/credits_screen.h"

#include "app/scene_transition_manager.h"
#include "core/game_manager.h"
#include "engine/draw/screen.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(CreditsScreen, Component, scrollSpeed, skipBtn)

namespace {
constexpr float end = 3600; // everything has rolled by
}

void CreditsScreen::Start() {
    auto& rect = *GetObject().GetRect();
    // Starts three quarters of a screen height below the anchor: at -810 when the screen is 1080
    // high.
    rect.SetAnchoredPosition({rect.AnchoredPosition().x, -0.75f * Screen::Size().y});
    skipBtn->OnClick.Add(this, &CreditsScreen::BackToPreviousScene);
}

void CreditsScreen::Update() {
    auto& rect = *GetObject().GetRect();
    rect.SetAnchoredPosition(rect.AnchoredPosition() + vec2(0, scrollSpeed * Clock::deltaTime));
    if (rect.AnchoredPosition().y >= end) BackToPreviousScene();
}

void CreditsScreen::BackToPreviousScene() {
    // Past the end Update calls this in every frame, and the button may be pressed as well; only
    // the first call may change the scene.
    if (std::exchange(isTransitioninToNextScene, true)) return;
    auto& scenes = *Game().sceneTrantitionManager;
    scenes.ChangeScene(scenes.PreviousScene());
}
