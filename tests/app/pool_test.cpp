/*
 * Tests pooling at two levels: a pool of plain numbers, whose callbacks record what is handed out
 * and parked, and the manager that keeps objects built from a template. Both take a parked one
 * before making another.
 */
#include "app/pool.h"

#include <fstream>

#include "app/generic_pool_manager.h"
#include "engine/templates.h"
#include "support/player.h"

namespace {

TEST(PoolTest, TakesParkedOnesFirstAndGrowsWhenItMay) {
    for (bool mayGrow : {true, false}) {
        int made = 0;
        std::vector<int> handed, parked;
        Pool<int> pool(
            2, [&] { return ++made; }, [&](int each) { handed.push_back(each); },
            [&](int each) { parked.push_back(each); }, mayGrow);
        // The constructor already makes and parks both, before anything is asked for.
        EXPECT_THAT(parked, testing::ElementsAre(1, 2));
        EXPECT_EQ(pool.GetObjectFromPool(), 1);
        EXPECT_EQ(pool.GetObjectFromPool(), 2);
        // The third request finds nothing parked. A pool that may grow makes 3; the other gives
        // the default value 0 and stays at 2.
        EXPECT_EQ(pool.GetObjectFromPool(), mayGrow ? 3 : 0);
        EXPECT_EQ(pool.Count(), mayGrow ? 3 : 2);
        pool.DisablePoolObject(1);
        EXPECT_EQ(pool.GetObjectFromPool(), 1);
        // Handed out are 1, 2, 3, 1 or, without growth, 1, 2, 1: the request that got nothing
        // isn't reported.
        EXPECT_EQ(handed.size(), mayGrow ? 4u : 3u);
    }
}

// What a pool of the game keeps: a label that is written on.
class Note : public Component, public PooleableObject {
    REFLECT_TYPE(Note, Component)
    std::string text;
    // The number of notes found parked below before the first is asked for.
    int InitialCount() const override { return 3; }
    void ResetPooleableObject() override { text.clear(); }
};

class GenericPoolManagerTest : public PlayerTest {};

TEST_F(GenericPoolManagerTest, HandsOutObjectsAndTakesThemBackClean) {
    Templates::SetAssets(data);
    std::filesystem::create_directories(data / "templates");
    std::ofstream(data / "templates/Note.json") << R"({"RectTransform": {}, "Note": {}})";
    Start([] { return std::string(); });
    Templates::SetAssets(data);
    auto &canvas = *Object::CreateRect("Pools"), &hand = *Object::CreateRect("Hand");
    GenericPoolManager pools(canvas, {{"Note"}});
    auto* parked = canvas.Find("Note pool");
    Run(0.1f);
    ASSERT_EQ(parked->ChildCount(), 3);

    auto* note = pools.CreateObject("Note");
    EXPECT_TRUE(note->IsActive());
    note->Get<Note>()->text = "written";
    // Moved away from the pool on purpose, so that returning it has to bring it back under its old
    // parent.
    note->SetParent(&hand);
    EXPECT_TRUE(pools.ReturnObject("Note", note));
    EXPECT_EQ(note->Parent(), parked);
    EXPECT_FALSE(note->IsActive());
    EXPECT_EQ(note->Get<Note>()->text, "");
    EXPECT_EQ(pools.CreateObject("Note"), note);

    EXPECT_EQ(pools.CreateObject("Unknown"), nullptr);
    EXPECT_FALSE(pools.ReturnObject("Unknown", note));
    // The note is out again since the second CreateObject, so there is one to take back.
    pools.ReturnAllActiveObjects();
    EXPECT_FALSE(note->IsActive());
}

} // namespace
