// Items as they are authored, without a battle.
#pragma once

#include <gtest/gtest.h>

#include "engine/assets.h"
#include "engine/scenes.h"

struct ItemsTest : testing::Test {
    ItemsTest() {
        Scenes::SetAssets(AssetFolder());
        Definitions::SetRoot(AssetFolder() / "data");
    }
};
