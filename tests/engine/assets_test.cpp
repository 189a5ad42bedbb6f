// Whatever an author may have written wrongly is found here, before a player meets it.
#include "engine/assets.h"

#include <gtest/gtest.h>

#include "engine/definition.h"
#include "engine/scenes.h"

using Problems = std::vector<std::string>;

TEST(AssetsTest, ScenesAndTemplatesAreSound) {
    Definitions::SetRoot(AssetFolder() / "data");
    Scenes::SetAssets(AssetFolder());
    EXPECT_EQ(Scenes::Check(), Problems());
}

TEST(AssetsTest, DefinitionsAreSound) {
    Definitions::SetRoot(AssetFolder() / "data");
    EXPECT_EQ(Definitions::Check(), Problems());
}
