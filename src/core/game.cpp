/*
 * Chooses the local platform, registers the scenes, creates the Game object and answers the first
 * scene's name.
 */
#include "core/game.h"

#include "app/scene_transition_manager.h"
#include "platform/platform.h"

std::string SetUpGame() {
    Platform::Use(Platform::Local());
    const std::string first = "FirstLoadingScreen";
    // The loading screen takes index 0, so the loop below starts at Scene(1) and stops at the
    // first number without a name.
    std::vector<std::string> scenes{first};
    while (!NameOf(Scene(scenes.size())).empty()) scenes.emplace_back(NameOf(Scene(scenes.size())));
    Scenes::SetList(std::move(scenes));
    Object::Instantiate("Game");
    return first;
}
