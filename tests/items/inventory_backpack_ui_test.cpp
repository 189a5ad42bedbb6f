// The player's own cards in the arena's shop.
#include "items/inventory_backpack_ui.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/scenes.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/item_scriptable.h"
#include "support/player.h"

namespace {

class ArenaItemsTest : public PlayerTest {
protected:
    // The scene has to be loaded and run for 1.5 seconds before the panel is looked up, because
    // the pointer is fetched once here and used by the tests as it is.
    ArenaItemsTest() {
        Start("ArenaItems");
        Wait("ArenaItems");
        Run(1.5f);
        panel = Scenes::FindFirst<InventoryBackpackUI>();
    }
    static float Gold() { return Game().RealCurrentPlayerState()->Gold; }
    // An empty slot gives an empty string, so one comparison tells both that a card is there and
    // which one.
    static std::string At(const BackpackInventory& grid, vec2 slot) {
        auto* item = grid.ItemAt(slot);
        return item ? item->itemInfo->LocalizedName() : "";
    }
    InventoryBackpackUI* panel;
};

TEST_F(ArenaItemsTest, OpensTheOtherTabForACardThatIsHeldOverIt) {
    Press("Items/Grid/Item#1"); // a butter knife
    // Holding the card over the tab is what opens it. The card must still be held afterwards, and
    // the 0.4 seconds give the tab time to open before the move to a cell behind it.
    Move("BackpackTab");
    EXPECT_TRUE(InventoryManagement::IsCardHeld());
    Run(0.4f);
    Move("Backpack/Grid/Cell#9");
    Release();
    EXPECT_EQ(At(*panel->backpackInventory, {2, 2}), "Butter Knife");
    EXPECT_EQ(At(*panel->mainInventory, {0, 0}), "");
}

TEST_F(ArenaItemsTest, SellsAndImprovesCards) {
    float gold = Gold();
    Drag("Items/Grid/Item#2", "Sell"); // a jar lid
    Wait("ConfirmSellItemPopup");
    Tap("Yes");
    Gone("ConfirmSellItemPopup");
    // Selling the lid brings 1 coin.
    EXPECT_EQ(Gold(), gold + 1);
    EXPECT_EQ(At(*panel->mainInventory, {1, 0}), "");

    Drag("Items/Grid/Item#1", "Upgrade");
    Wait("ConfirmArenaUpgradePopup");
    Tap("Yes");
    Gone("ConfirmArenaUpgradePopup");
    // The upgrade costs 3, so the balance is gold + 1 - 3 = gold - 2. From 4 coins that leaves 2.
    EXPECT_EQ(Gold(), gold - 2);
    EXPECT_EQ(At(*panel->mainInventory, {0, 0}), "Bread Knife");

    // It lies in the old place, but is the newest one.
    Run(0.5f);
    // The number of items serves as the number of the last card, since the upgraded one was added
    // last.
    Drag("Items/Grid/Item#" + std::to_string(panel->mainInventory->Items().size()),
         "Upgrade"); // two coins are left, three are asked
    Wait("ConfirmArenaUpgradePopup");
    Tap("Yes");
    Run(0.5f);
    // Saying yes without enough coins takes nothing.
    EXPECT_EQ(Gold(), gold - 2);
}

} // namespace
