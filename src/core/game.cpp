#include "core/game.h"

#include "engine/scenes.h"
#include "platform/platform.h"

void SetUpGame() {
    Platform::Use(Platform::Local());
    Scenes::SetList({"Start"});
}
