// A card is in one place and travels whole, in whatever order a finger does things.
#include "app/popups_overlays_handler.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/pick_reward_popup.h"
#include "events/run_fixture.h"
#include "items/inventory_management.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"
#include "perks/powerups/perk.h"
#include "support/finger.h"

namespace {

// Plays the shop, the backpack, the reward dialogs and a chest by touch, and checks that a card
// ends up in one place with its id and metadata intact. Cards come straight from AddItem or from a
// battle won through WinWithGuests, and are then dragged by the paths that CardIn and FirstOffer
// look up. The results are read from the hero's inventory and the save record; where Kill and
// EnterMap come first, they are what the saved run brought back. Paths and references go stale
// when a card moves or the game restarts, so the tests ask for them anew.
class WholeCardsTest : public RunMapTest {
protected:
    static constexpr int sugarCube = 111, butterKnife = 211, neatInvitation = 302;

    static NecronomiconCapturedSoulData Guest(const char* who) { return {neatInvitation, 1, who, "Ruins_Easy", 0}; }
    // The metadata is the saved text of the same record that Guest builds, so comparing two cards
    // also compares who was captured.
    static WholeCard Invitation(const char* who) { return {.id = neatInvitation, .metadata = ToSaveText(Guest(who))}; }
    // The cards come in the order of itemData, so two results compared with == must agree in order
    // as well as in content.
    static std::vector<WholeCard> CardsOf(const ItemData& grid) {
        std::vector<WholeCard> cards;
        for (auto& item : grid.itemData) cards.push_back(grid.CardAt(item.slot));
        return cards;
    }
    // An empty cell throws, which ends the test there instead of letting a drag start from
    // nothing.
    std::string CardIn(const std::string& grid, vec2 cell) {
        auto* card = Find(grid).Get<BackpackInventory>()->ItemAt(cell);
        return card ? NumberedPath(card->GetObject()) : throw std::runtime_error("no card lies there in " + grid);
    }
    std::string FirstOffer() { return NumberedPath(Find("Offers/Grid").GetInChildren<Item>()->GetObject()); }
    void Confirm(const std::string& question) {
        Wait(question);
        Run(0.4f);
        Tap(question + "/Panel/Content/Yes");
        Gone(question);
    }
    // One call opens or closes, depending on IsOpen, so calls have to come in pairs to get back to
    // the dialog behind.
    void ToggleBackpack() {
        Tap(MapInventory::Instance()->IsOpen ? "Inventory/Close" : "Backpack/Button");
        Run(0.6f);
    }
    bool IsInReach(const std::string& name) { return Finger::Reach(Find(name)).has_value(); }
    // With a full backpack, if it is asked for. The battle is won at once.
    void WinWithGuests(std::vector<NecronomiconCapturedSoulData> guests, bool full, bool scavenges) {
        Fight({"GnomeKing"}, false, PlayerClass::NECROMANCER);
        Run(1);
        auto& fighter = BattlePlayerTest::Hero();
        auto& hero = *fighter.playerState;
        if (scavenges) hero.baseStats.AddPerk(Definitions::Find<Perk>("Perks/Scavenger"));
        // Knives go in until AddItem refuses one, which is how the loop knows that no room is
        // left.
        while (full && hero.AddItem(WholeCard{butterKnife}, false, false)) {}
        // The fight has already begun, so the battle's own grid is brought in line with what was
        // just added to the hero.
        fighter.inventory->data->OverrideState(*hero.currentInventory);
        // The souls are handed over directly, without capturing them in play. This has to precede
        // the last blow, because the popup that follows the victory asks about them.
        BattleManager::Instance()->CapturedSoulsToConfirm = std::move(guests);
        Finger(1).FellFoes();
        Wait("NecronomiconCapturedSoulsPopup", 20);
        Run(1);
    }
};

TEST_F(WholeCardsTest, EveryGridShowsWhatAnotherHasChanged) {
    EnterMap();
    Hero().Gold = 500;
    Hero().AddItem(Invitation("GnomeKing"), {0, 1}, true);
    Hero().AddItem(Invitation("MossSnail"), {1, 1}, true);
    Hero().AddItem(WholeCard{sugarCube, 1}, {2, 1}, true);
    OpenTileDialog("ShopPopup");
    Tap("AnvilTab");
    Run(0.5f);
    // Cells count from 0 along rows of four, so Cell#5 is {1, 1}. The MossSnail lies there and
    // changes places with the GnomeKing.
    Drag(CardIn("Own/Items/Grid", {0, 1}), "Own/Items/Grid/Cell#5");
    Drag(CardIn("Own/Items/Grid", {0, 0}), "Table/Place");
    Run(0.3f);
    EXPECT_TRUE(Find("Anvil/Upgrade").GetInChildren<Label>() && Find("Table/Place").GetInChildren<Item>());

    ToggleBackpack();
    Drag(CardIn("Inventory/Items", {2, 1}), "Inventory/Absorb");
    Confirm("ConfirmDiscardPopup");
    // Same id and same cell as the card just absorbed, but without its second value, so a grid
    // that still held the old card could be told from one that shows the new.
    Hero().AddItem(WholeCard{sugarCube}, {2, 1}, true);
    // Lying on the anvil does not take a card out of the inventory: it is still found at {0, 0}
    // and can be moved from there.
    Drag(CardIn("Inventory/Items", {0, 0}), "Inventory/Backpack/Cell#9");
    ToggleBackpack();
    EXPECT_FALSE(Find("Table/Place").GetInChildren<Item>()) << "what lay on the anvil has been moved";
    // Cell#1 is {1, 0} itself, so this card is put down where it was lifted.
    Drag(CardIn("Own/Items/Grid", {1, 0}), "Own/Items/Grid/Cell#1");
    Kill();

    EnterMap();
    auto& cards = *Hero().currentInventory;
    EXPECT_EQ(cards.CardAt({0, 1}), Invitation("MossSnail"));
    EXPECT_EQ(cards.CardAt({1, 1}), Invitation("GnomeKing"));
    EXPECT_EQ(cards.CardAt({2, 1}), WholeCard{sugarCube});
    // Inventory and backpack are counted together, so a knife doubled or lost on its way from the
    // anvil would show.
    EXPECT_EQ(CountItems(butterKnife), 1);
}

TEST_F(WholeCardsTest, CardsWithoutRoomWaitWithTheirGuests) {
    WinWithGuests({Guest("MossSnail"), Guest("PantryAnt")}, true, false);
    auto waiting = Record().CardsWithoutRoom();
    ASSERT_EQ(waiting.size(), 1u) << "the card that was won";
    for (int i = 0; i < 2; i++) {
        // The path is looked up in both rounds, since the offer taken in the first is no longer
        // there in the second.
        Drag(FirstOffer(), "Own/BackpackTab");
        Confirm("ConfirmPickItemPopup");
    }
    Wait("VictoryPopup", 20);
    EXPECT_EQ(Find("VictoryPopup").GetInChildren<Item>()->HostStats.get(), &Hero().baseStats) << "it counts his purse";
    Kill();

    EnterMap();
    // The order matters: the won card asks for room first, then the guests in the order they were
    // picked.
    waiting.insert(waiting.end(), {Invitation("MossSnail"), Invitation("PantryAnt")});
    for (int i = 0; i < 3; i++) {
        Run(2); // the one before closes
        Wait("NoSpacePopup");
        auto* card = Find("Content/New").GetInChildren<Item>();
        EXPECT_EQ(card->Whole(), waiting[size_t(i)]);
        if (i == 0) Tap("Content/Swallow");
        else {
            Drag(CardIn("Own/Items/Grid", {i, 1}), "Slime/Absorb");
            Confirm("ConfirmDiscardPopup");
            // Cell#5 is {1, 1} and Cell#6 is {2, 1}, the cells that the slime has just emptied.
            Drag(NumberedPath(card->GetObject()), "Own/Items/Grid/Cell#" + std::to_string(4 + i));
        }
        // The reference turns null when the item is destroyed, so the next round cannot take this
        // popup for its own.
        Ref<Item> shown = card;
        WaitFor([&] { return !shown; });
    }
    EXPECT_THAT(CardsOf(*Hero().currentInventory), testing::IsSupersetOf({waiting[1], waiting[2]}));
    EXPECT_EQ(Record().noSpacePendingItem, 0);
}

TEST_F(WholeCardsTest, AHeldCardGoesHomeWhenItsDialogCloses) {
    WinWithGuests({Guest("MossSnail"), Guest("PantryAnt")}, false, true);
    Drag(FirstOffer(), "Own/BackpackTab");
    Confirm("ConfirmPickItemPopup");
    auto cards = CardsOf(*Hero().currentInventory);
    EXPECT_THAT(cards, testing::Contains(Invitation("MossSnail")));

    Press(CardIn("Own/Items/Grid", {0, 0}));
    Move("Own/Items/Grid/Cell#6");
    ASSERT_TRUE(InventoryManagement::IsCardHeld());
    // The dialog is closed from code while the finger is still down, so the card has no release to
    // end its drag.
    PopupManager::Instance()->CurrentActivePopup()->Close();
    Wait("PickItemPopup");
    EXPECT_FALSE(InventoryManagement::IsCardHeld());
    Run(1);
    // The same finger goes on moving and lets go later; with no card held any more, neither may
    // change the grid.
    Move("Own/Items/Grid/Cell#6");
    Release();
    EXPECT_FALSE(InventoryManagement::Instance()->GetObject().GetInChildren<Item>());
    EXPECT_EQ(CardsOf(*Hero().currentInventory), cards);

    Drag(FirstOffer(), "Own/Absorb");
    Confirm("ConfirmDiscardPopup");
    Wait("VictoryPopup", 20);
    Run(2);
    EXPECT_FALSE(Find("VictoryPopup").GetInChildren<Item>()) << "what the slime has swallowed was not won";
}

TEST_F(WholeCardsTest, ADialogBehindTheBackpackTakesNoTouches) {
    EnterMap();
    OpenTileDialog("ChestPopup");
    Tap("Panel/Content/Open");
    Wait("PickRewardPopup");
    Run(1);
    ToggleBackpack();
    Drag(CardIn("Inventory/Items", {0, 0}), "Inventory/Absorb");
    Confirm("ConfirmDiscardPopup");
    EXPECT_FALSE(IsInReach("PickRewardPopup/Panel/Close"));
    ToggleBackpack();
    EXPECT_TRUE(IsInReach("PickRewardPopup/Panel/Close"));
    EXPECT_TRUE(IsInReach("Backpack/Button"));

    struct Counter : Referable {
        int times = 0;
        void Count() { times++; }
    } putDown;
    Map::Instance()->GameEventSystem.AddEventListener<OnItemReleasedEvent>(&putDown, &Counter::Count);
    // The finger stays where it is until the preview opens, so letting go afterwards must not
    // count as putting a card down.
    Press(FirstOffer());
    Wait("ItemPreviewPopup");
    Release();
    Run(0.5f);
    EXPECT_EQ(putDown.times, 0);
    EXPECT_FALSE(IsInReach("Backpack/Button")) << "it would do nothing now";
    Tap("ItemPreviewPopup/Panel/Close");
    Gone("ItemPreviewPopup");
    ToggleBackpack();
    EXPECT_TRUE(MapInventory::Instance()->IsOpen);
}

} // namespace
