#include "app/scene_transition_manager.h"

#include "core/game_manager.h"
#include "engine/device.h"
#include "engine/draw/draw_frame.h"
#include "engine/log.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_system.h"

REFLECTION_TYPE(SceneTransitionManager, Component, anim)

namespace {

constexpr float coverTime = 0.4f;   // until the cover has slid in
constexpr float longestWait = 0.4f; // for pictures that are still coarse
const std::map<Scene, std::string> backdrops{
    {Scene::Menu, "title-backdrop"}, {Scene::City, "backdrop-city"}, {Scene::Overworld, "ground-overworld"}};
constexpr const char* firstScene = "FirstLoadingScreen";

} // namespace

void SceneTransitionManager::Awake() {
    Scenes::OnLoaded.Add(this, &SceneTransitionManager::OnSceneLoaded);
    Scenes::OnUnloaded.Add(this, &SceneTransitionManager::OnSceneUnloaded);
}

void SceneTransitionManager::OnSceneLoaded(Scenes::Info scene) {
    if (scene.name != firstScene) OnSceneLoadedEv.Raise();
}
void SceneTransitionManager::OnSceneUnloaded(Scenes::Info scene) {
    if (scene.name != firstScene) OnSceneUnloadedEv.Raise();
}

void SceneTransitionManager::ChangeScene(Scene scene, std::function<void()> finishedLoadingCallback) {
    previousScene = std::exchange(currentScene, scene);
    StartTask(Change(scene, std::move(finishedLoadingCallback)));
    if (auto* game = GameManager::Instance()) game->OnSceneChange(scene);
}

Task<> SceneTransitionManager::Change(Scene scene, std::function<void()> finishedLoadingCallback) {
    ForceTransitionInScreen();
    auto backdrop = backdrops.find(scene);
    ExpectPictures(std::string(NameOf(scene)), backdrop == backdrops.end() ? "" : backdrop->second);
    {
        PointerSystem::Pause pause;          // what is being left answers no longer
        co_await UnscaledSeconds(coverTime); // as the cover moves, however fast a battle runs
    }
    {
        ScreenCover cover(Need<Canvas>().order);
        auto loading = Scenes::Load(int(scene));
        co_await Until([&] { return loading->done || loading->failed; });
        // Whatever goes wrong in there: the cover must not stay.
        if (finishedLoadingCallback && loading->done) Log::Guard("change of scene", finishedLoadingCallback);
        co_await NextFrame(); // what begins has enough to do without being drawn
        cover.Prepare();
        co_await NextFrame(); // the first one shows which pictures are needed
        double end = Clock::unscaledTime + double(longestWait);
        co_await Until([&] { return !ArePicturesComing() || Clock::unscaledTime >= end; });
    }
    ForceReleaseLoadingScreen();
    co_await UnscaledSeconds(anim->Length());
    if (covers == 0) OnTransitionOut.Raise();
}

void SceneTransitionManager::Cover(int change) {
    covers = std::max(covers + change, 0);
    anim->SetBool("covered", covers > 0);
}
void SceneTransitionManager::ForceTransitionInScreen() { Cover(1); }
void SceneTransitionManager::ForceReleaseLoadingScreen() { Cover(-1); }
void SceneTransitionManager::ForceLoadingScreen() {
    Cover(1);
    anim->Play("ForceIn");
}

namespace {

// On a button: opens a page in the browser.
class OpenWeb : public Component {
    REFLECT_TYPE(OpenWeb, Component, webURL)

protected:
    void Start() override {
        Ref<Button>(Get<Button>())->OnClick.Add(this, [this] { Device::OpenLink(webURL); });
    }

private:
    std::string webURL;
};

} // namespace
