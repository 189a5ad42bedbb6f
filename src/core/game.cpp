#include "core/game.h"

#include "engine/scenes.h"

void SetUpGame() { Scenes::SetList({"Start"}); }
