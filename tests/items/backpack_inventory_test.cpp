// Where cards fit into grids, and what the grids remember.
#include "items/backpack_inventory.h"

#include "engine/scenes.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "support/player.h"

namespace {

// Places cards of different sizes into two small grids, one 3 by 2 and one 3 by 3, and moves them
// by TryAddItem. A grid keeps the cards on show and, in its data, two lists that run side by side:
// the slots and the states that the cards remember. A move has to change all of these together,
// and ExpectSound compares them after the moves.
class GridTest : public PlayerTest {
protected:
    GridTest() {
        Start([] {
            for (auto* name : {"Items", "Backpack"}) Object::Create(name)->Add<BackpackInventory>();
            return "";
        });
        auto grids = Scenes::FindAll<BackpackInventory>();
        // The grids are taken in the order they were created, so the first one is "Items".
        items = grids[0], backpack = grids[1];
        items->Setup(*ItemData::CreateInstance({3, 2}, {}), nullptr, nullptr, false);
        backpack->Setup(*ItemData::CreateInstance({3, 3}, {}), nullptr, nullptr, false);
    }

    // The ID goes up with each card, so no two cards are of the same kind, even across tests.
    static Item& Put(BackpackInventory& grid, vec2 slot, vec2 size = vec2(1)) {
        auto info = std::make_shared<ItemScriptable>();
        info->ItemID = ++lastID;
        info->size = size;
        return *grid.CreateItem(info, slot);
    }
    // One state for each item, in the order of the items.
    static void ExpectSound(const BackpackInventory& grid) {
        auto& data = *grid.data;
        // The sizes are asserted first because the loop uses one index for both lists.
        ASSERT_EQ(data.itemData.size(), data.allPersistantItemData.size());
        ASSERT_EQ(data.itemData.size(), grid.Items().size());
        for (size_t i = 0; i < data.itemData.size(); i++) {
            EXPECT_EQ(data.itemData[i].slot, data.allPersistantItemData[i]->slot);
            auto* item = grid.ItemAt(data.itemData[i].slot);
            ASSERT_TRUE(item);
            EXPECT_EQ(item->slotPosition, data.itemData[i].slot);
            // The addresses are compared, not the contents: the card must use the very state that
            // its grid holds, or changes to it would be lost.
            EXPECT_EQ(&item->persistanData(), data.allPersistantItemData[i].get());
        }
    }

    BackpackInventory *items, *backpack;
    static inline int lastID = 0;
};

TEST_F(GridTest, CoversAllCellsOfACard) {
    auto& big = Put(*items, {1, 0}, {2, 2});
    // The card is entered once for each cell it covers, so a 2 by 2 card makes four entries.
    EXPECT_EQ(items->currentItems.size(), 4u);
    for (vec2 cell : {vec2(1, 0), vec2(1, 1), vec2(2, 0), vec2(2, 1)}) EXPECT_EQ(items->ItemAt(cell), &big);
    EXPECT_FALSE(items->ItemAt({0, 0}));
    EXPECT_EQ(big.Size(), vec2(1092, 862));
}

TEST_F(GridTest, SwapsWithTheOneCardInTheWay) {
    auto& tall = Put(*items, {0, 0}, {1, 2});
    auto& small = Put(*items, {1, 0});
    // The tall card now needs (1, 0) and (1, 1). Only the small one is in the way, and it goes to
    // the freed (0, 0).
    EXPECT_TRUE(items->TryAddItem(tall, {1, 0}));
    EXPECT_EQ(tall.slotPosition, vec2(1, 0));
    EXPECT_EQ(small.slotPosition, vec2(0, 0));
    ExpectSound(*items);

    Put(*items, {0, 1});
    EXPECT_FALSE(items->TryAddItem(tall, {0, 0})) << "two cards lie there";
    EXPECT_EQ(tall.slotPosition, vec2(1, 0));
    ExpectSound(*items);

    auto& wide = Put(*backpack, {0, 0}, {2, 1});
    EXPECT_TRUE(backpack->TryAddItem(Put(*backpack, {2, 0}), {0, 0}));
    // The wide card cannot take the freed (2, 0), since it would reach x = 3 in a grid three wide.
    // It moves to (1, 0) and covers the cells at x = 1 and 2.
    EXPECT_EQ(wide.slotPosition, vec2(1, 0)) << "pushed aside by a smaller one";
    ExpectSound(*backpack);
}

TEST_F(GridTest, RefusesACardThatWouldStandOut) {
    auto& wide = Put(*items, {0, 0}, {2, 1});
    int removed = 0;
    items->OnItemRemoved.Add(items, [&](Item*) { removed++; });
    // The card would cover x = -1 and 0, so half of it stands out. The refusal must come before
    // the card is lifted, or listeners would hear of a removal that did not happen.
    EXPECT_FALSE(items->TryAddItem(wide, {-1, 1}));
    EXPECT_EQ(removed, 0);
    EXPECT_EQ(wide.slotPosition, vec2(0, 0));
    ExpectSound(*items);
}

TEST_F(GridTest, SwapsBetweenGridsWithWhatTheItemsRemember) {
    auto& mine = Put(*items, {2, 1});
    auto& stored = Put(*backpack, {1, 1});
    mine.persistanData().metadata = "mine";
    stored.persistanData().currentUses = 2;
    EXPECT_TRUE(backpack->TryAddItem(mine, {1, 1}));
    EXPECT_EQ(mine.inventory.Get(), backpack);
    EXPECT_EQ(stored.inventory.Get(), items);
    EXPECT_EQ(stored.slotPosition, vec2(2, 1));
    // The states are looked up by cell in the grids' data, which shows that they crossed over with
    // their cards.
    EXPECT_EQ(backpack->data->FindState({1, 1})->metadata, "mine");
    EXPECT_EQ(items->data->FindState({2, 1})->currentUses, 2);
    ExpectSound(*items);
    ExpectSound(*backpack);
}

TEST_F(GridTest, ForgetsADepletedItemAndItsState) {
    auto& grid = Object::Create("Battle")->Add<Inventory>();
    grid.Setup(*ItemData::CreateInstance({3, 2}, {}), nullptr, nullptr, false);
    auto info = std::make_shared<ItemScriptable>();
    // With a single use, the one trigger below depletes the item.
    info->baseStats.Uses = 1;
    ItemSerializableData record;
    record.itemInfo = info;
    grid.data->AddItem(record, nullptr);
    auto* potion = grid.CreateItem(info, {0, 0});
    potion->OnItemTriggered();
    EXPECT_TRUE(grid.currentItems.empty());
    EXPECT_TRUE(grid.data->itemData.empty());
    EXPECT_TRUE(grid.data->allPersistantItemData.empty());
    EXPECT_FALSE(potion->GetObject().IsDying()) << "its last use is still being played";
}

} // namespace
