#include "app/load_main_menu_scene.h"

#include "app/scene_transition_manager.h"
#include "core/game_manager.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(LoadMainMenuScene, Component, loadingProgressBar, anim)

void LoadMainMenuScene::Start() {
    anim->speed = 0; // it shows the progress instead of time
    StartTask(LoadMenu());
}

void LoadMainMenuScene::Show(float progress) {
    anim->Play("Animation", progress);
    loadingProgressBar->fillAmount = progress;
}

Task<> LoadMainMenuScene::LoadMenu() {
    auto& cover = *Game().sceneTrantitionManager;
    auto loading = Scenes::LoadBeside(int(Scene::Menu));
    float shown = 0;
    while (!loading->done) {
        Show(shown);
        co_await NextFrame();
        shown += (loading->progress - shown) * std::clamp(2 * Clock::deltaTime, 0.f, 1.f);
    }
    // Whatever is left is filled at an even pace.
    for (float time = 0, start = shown; time < 1; time += Clock::deltaTime * 0.6f) {
        Show(start + time * (1 - start));
        if (time >= 0.8f && !std::exchange(covering, true)) cover.ForceTransitionInScreen();
        co_await NextFrame();
    }
    co_await Seconds(0.25f);
    Scenes::Unload("FirstLoadingScreen");
}

// Also when the player was so quick that the next scene has come already.
void LoadMainMenuScene::OnDestroy() {
    auto* game = GameManager::Instance();
    if (std::exchange(covering, false) && game) game->sceneTrantitionManager->ForceReleaseLoadingScreen();
}
