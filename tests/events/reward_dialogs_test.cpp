// The dialogs about what the hero gets, as a finger uses them.
#include "core/reward_dialogs.h"

#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/quest_events.h"
#include "engine/scenes.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "support/player.h"

namespace {

// Gives the hero items, perks and resources in code, then answers the resulting dialogs by
// simulated touches. Each test starts in the items scene, opened by the constructor. Most fill the
// hero's grids until a card is refused and then settle what happens to the waiting card: place it,
// or let the slime have it. Card counts and the pending item id show the outcome.
class RewardDialogsTest : public PlayerTest {
protected:
    RewardDialogsTest() { Open(); }
    // Apart from the constructor so that a test can come back here after Kill.
    void Open() {
        Start("Items");
        Wait("MapInventory");
        Run(1.5f);
    }
    static constexpr int butterKnife = 211, jarLid = 214;
    // Zero means that no item is waiting.
    static int PendingItem() { return Game().CurrentPlayerState()->noSpacePendingItem; }
    // Counts both grids, so moving a card between them makes no difference.
    static size_t CardCount() {
        return Hero().currentInventory->itemData.size() + Hero().currentBackpack->itemData.size();
    }

    // Butter knives until there is no room, then a jar lid.
    void GetOneTooMany() {
        // AddItem returns false once nothing fits, which ends the loop. The last argument is true
        // only for the jar lid, whose refusal is meant to open the dialog.
        while (Hero().AddItem(*ItemManager::GetClone(butterKnife), false, false)) {}
        cards = CardCount();
        EXPECT_FALSE(Hero().AddItem(*ItemManager::GetClone(jarLid), false, true));
        Wait("NoSpacePopup");
        Run(1);
    }

    size_t cards = 0; // of the hero, when there is no room
};

TEST_F(RewardDialogsTest, ShowsWhatTheHeroHasGot) {
    std::vector<int> seen;
    QuestEvents quests;
    // Listens before the item is added, so that no announcement is missed.
    quests.OnItemAcknowledged.Add(&quests, [&](int id, Date) { seen.push_back(id); });
    auto knife = ItemManager::GetClone(butterKnife);
    EXPECT_TRUE(Hero().AddItem(*knife, true, true));
    Run(1);
    // The knife and each member of its family are announced: with two relatives that makes three
    // ids.
    EXPECT_EQ(seen.size(), 1 + knife->familyItems.size());
    Tap("\"Continue\"");
    Gone("RewardPopup");

    Hero().AddPerk(AssetDataManager::Instance()->AllPerksByID().begin()->second, true);
    Run(1);
    Tap("\"Continue\"");
    Gone("RewardPopup");

    Hero().AddResources({{Definitions::Find<ResourceDefinition>("ResourcesTypes/Wood"), 3},
                         {Definitions::Find<ResourceDefinition>("ResourcesTypes/Stone"), 8}},
                        12, 6, true);
    Run(1);
    Wait("Amounts/RewardGold");
    Wait("Amounts/RewardAmount#2");
    Tap("\"Continue\"");
    Gone("RewardPopup");
}

TEST_F(RewardDialogsTest, KeepsAnItemWaitingUntilThereIsRoom) {
    GetOneTooMany();
    EXPECT_EQ(PendingItem(), jarLid);

    Drag("NoSpacePopup/Panel/Content/Own/Items/Grid/Item#1", "Slime/Absorb");
    Wait("ConfirmDiscardPopup");
    Tap("ConfirmDiscardPopup/Panel/Content/Yes");
    Gone("ConfirmDiscardPopup");
    EXPECT_EQ(CardCount(), cards - 1);
    // Making room doesn't place the card by itself; the player still has to drag it.
    EXPECT_EQ(PendingItem(), jarLid) << "it still waits";
    Wait("\"Now it fits!\"");

    // That cell is taken by another card, so the new one must return to its place.
    Drag("New/Item", "NoSpacePopup/Panel/Content/Own/Items/Grid/Item#2");
    Wait("New/Item"); // no place for two

    // The held card passes over both tabs, with a pause for each to open, and must survive the
    // change of grids before it lands in the cell freed above.
    Press("New/Item");
    Move("Own/BackpackTab");
    Run(0.6f);
    Move("Own/ItemsTab");
    Run(0.6f);
    Move("NoSpacePopup/Panel/Content/Own/Items/Grid/Cell#1");
    Release();
    Gone("NoSpacePopup");
    EXPECT_EQ(PendingItem(), 0);
    Kill();

    Open();
    // One knife went and the lid came, so the number is the same as before.
    EXPECT_EQ(CardCount(), cards);
    auto& items = Hero().currentInventory->itemData;
    EXPECT_TRUE(std::any_of(items.begin(), items.end(), [](auto& item) { return item.id == jarLid; }));
}

TEST_F(RewardDialogsTest, ALargeCardLeavesEverythingElseInSight) {
    constexpr int nutcracker = 258; // two by two cells
    while (Hero().AddItem(*ItemManager::GetClone(butterKnife), false, false)) {}
    EXPECT_FALSE(Hero().AddItem(*ItemManager::GetClone(nutcracker), false, true));
    Wait("NoSpacePopup");
    Run(1);
    // Compares screen areas: the card must stay within the panel's left edge, clear of the slime,
    // and clear of the tabs in height.
    auto place = [&](const char* name) { return Find(name).GetRect()->WorldBounds(); };
    auto card = place("New/Item"), panel = place("NoSpacePopup/Panel");
    EXPECT_GT(card.min.x, panel.min.x);
    EXPECT_LT(card.max.x, place("Slime/Absorb").min.x);
    EXPECT_GT(card.min.y, place("Own/ItemsTab").max.y);
}

TEST_F(RewardDialogsTest, TakesAWideCardByItsRightHalf) {
    constexpr int seesaw = 142; // two cells wide
    while (Hero().AddItem(*ItemManager::GetClone(butterKnife), false, false)) {}
    EXPECT_FALSE(Hero().AddItem(*ItemManager::GetClone(seesaw), false, true));
    Wait("NoSpacePopup");
    Run(1);
    // Frees two neighbouring cells of one row, just enough for the wide card.
    for (vec2 cell : {vec2(1, 1), vec2(2, 1)}) Hero().currentInventory->RemoveItem(cell);
    Run(0.1f);
    Rect card = Find("New/Item").GetRect()->WorldBounds();
    // Uses raw input to choose the point of the grip: 20 units inside the right edge, at half
    // height.
    Input::Press(0, {card.max.x - 20, card.Center().y});
    Run(0.1f);
    Input::Move(0, Find("NoSpacePopup/Panel/Content/Own/Items/Grid/Cell#6").GetRect()->WorldBounds().Center());
    Run(0.1f);
    Input::Release(0);
    Gone("NoSpacePopup");
}

TEST_F(RewardDialogsTest, SwallowsTheItemThatIsLeft) {
    float experience = Hero().AbsorbEXP;
    // Raises the expected experience by 0.2 at each call, so the second way of swallowing must
    // bring the total gain to 0.4.
    auto expectSwallowed = [&] {
        Gone("NoSpacePopup");
        experience += 0.2f;
        EXPECT_NEAR(Hero().AbsorbEXP, experience, 1e-4f);
        EXPECT_EQ(CardCount(), cards);
        EXPECT_EQ(PendingItem(), 0);
    };
    GetOneTooMany();
    Tap("Content/Swallow");
    expectSwallowed();

    // The grids are still full, so the loop adds no knives and cards keeps its value.
    GetOneTooMany();
    Drag("New/Item", "Slime/Absorb");
    Wait("ConfirmDiscardPopup");
    Tap("ConfirmDiscardPopup/Panel/Content/Yes");
    expectSwallowed();
}

} // namespace
