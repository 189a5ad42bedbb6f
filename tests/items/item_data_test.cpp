/*
 * Checks how a grid of items is built from its entries and remembered states, how it gives up an
 * item and how it is compared with a list of numbers. Init matches states to items by slot, so the
 * tests choose slots that agree, collide or stay empty.
 */
#include "core/content_fixture.h"
#include "engine/log.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

namespace {

constexpr int knife = 211, lid = 214, unknown = 999999;

struct ItemDataTest : ContentTest {
    static std::shared_ptr<PersistantItemData> State(vec2 slot, int uses) {
        return std::make_shared<PersistantItemData>(PersistantItemData{slot, 0, uses, ""});
    }
};

} // namespace

TEST_F(ItemDataTest, HasOneStateForEachItemWhateverItIsMadeOf) {
    // Called before the listener is set, so that whatever loading the items logs is not counted as
    // an error of Init.
    ItemManager::AllItemsByID();
    int errors = 0;
    auto before = Log::SetListener([&](auto, auto) { errors++; });
    ItemData grid;
    grid.Init({3, 2}, {{"", {0, 0}, unknown}, {"", {1, 0}, knife}, {"", {2, 0}, lid}, {"", {1, 0}, lid}},
              {State({2, 0}, 2), State({0, 1}, 7)});
    // The earlier listener goes back at once, since this one refers to a local counter.
    Log::SetListener(before);

    EXPECT_EQ(errors, 2) << "the unknown item and the one that lies on another are left out";
    ASSERT_EQ(grid.itemData.size(), 2u);
    EXPECT_EQ(grid.itemData[0].itemInfo->ItemID, knife);
    // The states follow the order of the items. The knife had none and gets a new one, the lid at
    // {2, 0} finds its 2 uses, and the state at {0, 1} is dropped because nothing lies there.
    ASSERT_EQ(grid.allPersistantItemData.size(), 2u);
    EXPECT_EQ(grid.allPersistantItemData[0]->currentUses, 0) << "a fresh one";
    EXPECT_EQ(grid.allPersistantItemData[1]->currentUses, 2);
}

TEST_F(ItemDataTest, HandsBackWhatARemovedItemRemembers) {
    ItemData grid;
    grid.Init({3, 2}, {{"", {0, 0}, knife}, {"", {1, 0}, lid}}, {State({0, 0}, 1), State({1, 0}, 2)});

    // An empty slot gives nothing back and changes nothing.
    EXPECT_FALSE(grid.RemoveItem({2, 0}));
    EXPECT_EQ(grid.RemoveItem({1, 0})->currentUses, 2);
    ASSERT_EQ(grid.itemData.size(), 1u);
    EXPECT_EQ(grid.itemData[0].id, knife);
    EXPECT_EQ(grid.allPersistantItemData.size(), 1u);
}

TEST_F(ItemDataTest, RecognisesAGridByItsItems) {
    ItemData grid;
    grid.Init({3, 2}, {{"", {0, 0}, knife}, {"", {1, 0}, lid}, {"", {2, 0}, lid}});
    // The count must agree and the same kinds must occur, but not equally often: one knife and two
    // lids match two knives and one lid.
    EXPECT_TRUE(grid.Equals({knife, knife, lid}));
    EXPECT_FALSE(grid.Equals({knife, lid}));
    EXPECT_FALSE(grid.Equals({knife, knife, knife}));
}
