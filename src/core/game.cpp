#include "core/game.h"

#include "engine/scenes.h"
#include "platform/platform.h"

std::string SetUpGame() {
    Platform::Use(Platform::Local());
    // In the order of the enumeration Scene.
    Scenes::SetList({"FirstLoadingScreen", "Menu", "MapV2", "Inventory", "Battle", "City", "Overworld", "Credits",
                     "BattleDebug", "Data", "ArenaShop", "OverworldTownHallUpgrade"});
    Object::Instantiate("Game");
    return "FirstLoadingScreen";
}
