// The way from one scene to another: a cover slides in, the scenes change behind it, it slides out.
#pragma once

#include "engine/scenes.h"

class Animator;

// By their numbers in the list of scenes. 0 is the one that starts the game.
enum class Scene {
    Menu = 1,
    MapV2,
    Inventory,
    Battle,
    City,
    Overworld,
    Credits,
    BattleDebug,
    Data,
    ArenaShop,
    OverworldTownHallUpgrade
};
REFLECT_ENUM(Scene, Menu, MapV2, Inventory, Battle, City, Overworld, Credits, BattleDebug, Data, ArenaShop,
             OverworldTownHallUpgrade)

class SceneTransitionManager : public Component {
public:
    REFLECTED_TYPE(SceneTransitionManager)

    // Not for the one that starts the game. To its loading nobody listens yet.
    Event<> OnSceneLoadedEv, OnSceneUnloadedEv;
    Event<> OnTransitionOut; // the cover is gone after a change; nobody listens yet

    // The callback runs in the new scene, before it is seen. Of several changes asked for one after the
    // other, the last one stays.
    void ChangeScene(Scene scene, std::function<void()> finishedLoadingCallback = nullptr);
    Scene CurrentScene() const { return currentScene; } // the one asked for last, perhaps still on its way
    Scene PreviousScene() const { return previousScene; }

    // Each call of the first asks for one of the second: the cover leaves with the last of those who want it.
    void ForceTransitionInScreen();
    void ForceReleaseLoadingScreen();
    void ForceLoadingScreen(); // covered at once

protected:
    void Awake() override;

private:
    Task<> Change(Scene scene, std::function<void()> finishedLoadingCallback);
    void OnSceneLoaded(Scenes::Info scene);
    void OnSceneUnloaded(Scenes::Info scene);

    void Cover(int change);

    Ref<Animator> anim; // of the cover
    int covers = 0;     // changes under way
    Scene currentScene = Scene::Menu, previousScene = Scene::Menu;
};
