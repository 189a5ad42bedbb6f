/*
 * Gives the engine its scene list and a guard, then creates the Game object and throws if
 * something essential is absent. The guard, MayWake, decides for a scene whether it may wake. It
 * refuses a played scene without a PopupManager, and one whose hero or account is absent. In the
 * second case a task waits until the game is initialized and then changes to that scene or to the
 * city.
 */
#include "core/set_up_game.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/log.h"
#include "platform/platform.h"

namespace {

// A run may end while its next scene is on the way, and developers open scenes by themselves.
bool HasWhatItNeeds(Scene scene) {
    auto& game = Game();
    auto* account = game.CurrentGameState();
    switch (scene) {
    case Scene::MapV2: return game.playerState && game.CurrentZoneDefinition();
    case Scene::Battle: return game.playerState && game.EncounterData;
    case Scene::ArenaShop: return account && account->arenaState.playerStateData;
    case Scene::Overworld: return bool(game.CurrentPlayerState());
    case Scene::City:
    case Scene::OverworldTownHallUpgrade: return account;
    default: return true;
    }
}

Task<> LeadOnFrom(Scene scene) {
    co_await Until([] { return Game().Initialized(); });
    // Asked again after the wait, because loading may have brought what was absent: a city refused
    // for want of an account can then open.
    Game().sceneTrantitionManager->ChangeScene(HasWhatItNeeds(scene) ? scene : Scene::City);
}

// Everything that is played asks and tells by dialogs.
bool LacksItsDialogs(const Scenes::Info& info) {
    constexpr Scene played[]{Scene::MapV2, Scene::Battle, Scene::ArenaShop, Scene::Overworld, Scene::City};
    // A name that is no Scene gives an empty result, which equals none of these, so such a scene
    // needs no dialogs.
    bool isPlayed = std::ranges::find(played, FromName<Scene>(info.name)) != std::end(played);
    return isPlayed && !Scenes::Find(info.name)->GetInChildren<PopupManager>(true);
}

bool MayWake(const Scenes::Info& info) {
    if (LacksItsDialogs(info)) {
        Log::Error("the scene " + info.name + " has no PopupManager, and stays asleep");
        return false;
    }
    auto scene = FromName<Scene>(info.name);
    if (!scene || HasWhatItNeeds(*scene)) return true;
    Log::Warning("the scene " + info.name + " lacks its hero or its account");
    Game().StartTask(LeadOnFrom(*scene));
    return false;
}

bool CanBePlayed() {
    auto* game = GameManager::Instance();
    return game && game->poolManager && AssetDataManager::Instance() && Object::HasTemplate("Ui/PopupCanvas");
}

} // namespace

std::string SetUpGame() {
    Platform::Use(Platform::Local());
    const std::string first = "FirstLoadingScreen";
    // The first scene takes index 0, so the loop starts at Scene(1) and each later index equals
    // its enum number. It ends at the first number without a name: a gap in the enum would cut off
    // what follows.
    std::vector<std::string> scenes{first};
    while (!NameOf(Scene(scenes.size())).empty()) scenes.emplace_back(NameOf(Scene(scenes.size())));
    Scenes::SetList(std::move(scenes));
    Scenes::SetGuard(MayWake);
    Object::Instantiate("Game");
    if (!CanBePlayed()) throw std::runtime_error("what no game can do without is damaged: see above");
    return first;
}
