#include "core/game.h"

#include "engine/scenes.h"
#include "platform/platform.h"

std::string SetUpGame() {
    Platform::Use(Platform::Local());
    Scenes::SetList({"Start"});
    return "Start";
}
