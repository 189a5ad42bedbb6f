/*
 * Pins the numbers that seeded play draws, so that one text gives the same run on every device.
 * The text becomes a number, and StartNewRun seeds from it the generators for the run, the
 * level-ups, the maps and the map generation.
 */
#include "core/seed_manager.h"

#include <gtest/gtest.h>

#include "engine/frame.h"

namespace {

// These numbers are shared between players and devices: they may never change.
TEST(SeedManager, TurnsASeedTextIntoTheSameRunEverywhere) {
    // The leading space counts: " 123" gives 86563930 where "123" gives 91679065.
    std::pair<const char*, int> seeds[] = {{"123", 91679065}, {"0", 9362278}, {"Slime", 23396243}, {" 123", 86563930}};
    for (auto& [text, number] : seeds) EXPECT_EQ(SeedManager::ConvertSeedToEightDigitInt(text), number) << text;

    auto& seeds123 = Object::Create("Seeds")->Add<SeedManager>();
    // The second round reuses the manager, so anything left over from the first start would change
    // a number.
    for (int again = 0; again < 2; again++) {
        seeds123.StartNewRun("123");
        EXPECT_EQ(seeds123.RunRandom->Next(), 1857776770);
        EXPECT_EQ(seeds123.LevelUpSeededSystem->seedTest, 389202099);
        EXPECT_EQ(MapSeededSystem::Instance()->CachedRandom, 143603224);
        EXPECT_EQ(MapSeededSystem::Instance()->MapRandomsByLevel.front(), 1861730810);
        EXPECT_EQ(MapGenerationSeededSystem::Instance()->CachedRandom, 1413338642);
    }
    std::vector<int> maps{1, 2, 3, 4, 5, 6, 7};
    auto& system = *MapSeededSystem::Instance();
    // The answer must not depend on how often level 3 was asked for before.
    EXPECT_EQ(system.GetRandomMapData(3, maps), system.GetRandomMapData(3, maps));
    EXPECT_EQ(&seeds123.LevelUpSeededSystem->GetRandomForLevel(99),
              &seeds123.LevelUpSeededSystem->RandomByLevel.back());
    Frame::End();
    EXPECT_EQ(MapSeededSystem::Instance(), nullptr);
}

TEST(SeedManager, DrawsDifferentOnesFromAList) {
    SeededRandom random(5);
    // Five are asked of three: each comes once and nothing is repeated to fill up.
    auto drawn = TakeRandom(random, std::vector{1, 2, 3}, 5);
    std::sort(drawn.begin(), drawn.end());
    EXPECT_EQ(drawn, (std::vector{1, 2, 3}));
    EXPECT_TRUE(TakeRandom(random, std::vector{1}, 0).empty());
}

} // namespace
