// The hero's cards on the run map, as a finger moves them.
#include "items/map_inventory.h"

#include "core/current_run.h"
#include "engine/scenes.h"
#include "engine/script/names.h"
#include "items/backpack_inventory.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "support/player.h"

namespace {

// Fixture for the hero's grid and backpack on the map. The tests move cards by touch and then
// check the hero's own record rather than the picture. Slots are column and row from 0, while the
// numbers in paths start at 1.
class MapInventoryTest : public PlayerTest {
protected:
    // The extra time after the screen appears lets it come to rest, so that touches land where the
    // paths say.
    void Open() {
        Start("Items");
        Wait("MapInventory");
        Run(1.5f);
    }
    // Matches only the slot a card is stored under, so a large card is not found by the other
    // cells it covers. An empty text means that no card is stored there.
    static std::string At(const ItemData& data, vec2 slot) {
        for (auto& item : data.itemData)
            if (item.slot == slot) return item.itemInfo->LocalizedName();
        return "";
    }
};

TEST_F(MapInventoryTest, RearrangesTheHeroForGood) {
    Open();
    // Dropping a card on another one swaps them, as the next two checks show.
    Drag("\"Butter Knife\"", "\"Snow Globe\"");
    EXPECT_EQ(At(*Hero().currentInventory, {1, 1}), "Butter Knife");
    EXPECT_EQ(At(*Hero().currentInventory, {0, 0}), "Snow Globe");
    // With three columns, the ninth cell is index 8, which is column 2 and row 2.
    Drag("\"Jar Lid\"", "Backpack/Cell#9");
    EXPECT_EQ(At(*Hero().currentBackpack, {2, 2}), "Jar Lid");
    Gone("\"Jar Lid\""); // cards are too small for words there
    // Ends the game, so what the second Open() shows can only come from the save.
    Kill();

    Open();
    EXPECT_EQ(At(*Hero().currentInventory, {1, 1}), "Butter Knife");
    EXPECT_EQ(At(*Hero().currentBackpack, {2, 2}), "Jar Lid");
    EXPECT_EQ(Hero().currentInventory->itemData.size(), 5u);
}

// Places count in cells: (0.5, 0) is the gap between the first two.
TEST_F(MapInventoryTest, PutsACardWhereItLies) {
    // The shapes can be read from the cases: the first is two cells wide, the second two cells
    // tall, and the third two by two.
    constexpr int wide = 142, tall = 145, large = 146;
    Open();
    vec2 first = Find("Items/Cell#1").GetRect()->WorldBounds().Center();
    // The sixth cell is two columns right and one row down from the first. Dividing by (2, 1)
    // gives the screen distance of a single cell in both directions.
    vec2 step = (Find("Items/Cell#6").GetRect()->WorldBounds().Center() - first) / vec2(2, 1);
    struct {
        int card;
        // The card starts at (0, 0), held is where the finger grips it, and dropped is where it
        // lets go. In these cases the slot is dropped minus held, rounded and kept inside the
        // grid: (0.4, 1) - (0.5, 0) = (-0.1, 1), which gives (0, 1).
        vec2 held, dropped, lands;
    } cases[]{
        {wide, {0.5f, 0}, {0.4f, 1}, {0, 1}}, {wide, {0.5f, 0}, {1.5f, 1}, {1, 1}},
        {wide, {1, 0}, {2, 0}, {1, 0}},       {wide, {1, 0}, {0, 1}, {0, 1}}, // half beside the grid
        {wide, {0, 0.4f}, {1, 0.6f}, {1, 0}},                                 // drifts on its way
        {tall, {0, 0.5f}, {1, 0.4f}, {1, 0}}, {tall, {0, 1}, {2, 1}, {2, 0}},
        {large, {1, 1}, {2, 1}, {1, 0}},      {large, {0.5f, 0.5f}, {1.5f, 0.5f}, {1, 0}},
    };
    for (auto& [card, held, dropped, lands] : cases) {
        auto& items = Hero().currentInventory->itemData;
        while (!items.empty()) Hero().currentInventory->RemoveItem(items[0].slot);
        // With true the card goes into the inventory, with false into the backpack.
        Hero().AddItem(WholeCard{card}, {0, 0}, true);
        Run(1);
        Input::Press(0, first + held * step);
        // Short enough that the press is not taken for a hold, which would open the preview.
        Run(0.1f);
        Input::Move(0, first + dropped * step);
        Run(0.1f);
        Input::Release(0);
        Run(0.1f);
        EXPECT_EQ(items.at(0).slot, lands)
            << card << " held at " << held.x << ", " << held.y << " and dropped at " << dropped.x << ", " << dropped.y;
    }
}

TEST_F(MapInventoryTest, PutsACardHeldInItsMiddleWhereThereIsRoom) {
    constexpr int knife = 211, wide = 142;
    Open();
    auto& cards = *Hero().currentInventory;
    // The wide card is dropped with its middle on the second cell, so it could cover columns 0 and
    // 1 or columns 1 and 2. The knife blocks one of the two, and the card must take the other.
    for (auto [taken, lands] : {std::pair(vec2(0, 0), vec2(1, 0)), std::pair(vec2(2, 0), vec2(0, 0))}) {
        for (auto* grid : {&cards, Hero().currentBackpack.get()})
            while (!grid->itemData.empty()) grid->RemoveItem(grid->itemData[0].slot);
        Hero().AddItem(WholeCard{knife}, taken, true);
        Hero().AddItem(WholeCard{wide}, {0, 0}, false);
        Run(1);
        Drag("Backpack/Item", "Items/Cell#2");
        EXPECT_EQ(cards.CardAt(lands), WholeCard{wide});
        EXPECT_EQ(cards.CardAt(taken), WholeCard{knife}) << "nobody makes room for it";
    }
}

TEST_F(MapInventoryTest, LeavesAloneWhatTheHeroGainsMeanwhile) {
    Open();
    // Goes to the hero behind the back of the open screen. Closing must not write an older state
    // of the backpack over it, or the third card would be missing.
    Hero().AddItem(*ItemManager::GetClone(115), false, false);
    Tap("MapInventory/Close");
    EXPECT_EQ(Hero().currentBackpack->itemData.size(), 3u);
}

TEST_F(MapInventoryTest, ShowsWhatIsHeldAndPutsItBack) {
    Open();
    Press("\"Jar Lid\"");
    // Just short of a hold. The next wait brings the press to 0.95, which is enough for the
    // preview.
    Run(0.45f);
    EXPECT_FALSE(Scenes::Find("Items")->FindBelow("ItemPreviewPopup"));
    Run(0.5f);
    Wait("ItemPreviewPopup");
    Release();
    EXPECT_EQ(At(*Hero().currentInventory, {1, 0}), "Jar Lid");
    Tap("Panel/Close");
    Gone("ItemPreviewPopup");
    Tap("MapInventory/Close");
    EXPECT_FALSE(MapInventory::Instance()->IsOpen);
}

TEST_F(MapInventoryTest, GivesACardBackWhenThePlayerLeavesTheGame) {
    Open();
    Press("\"Jar Lid\"");
    Move("Backpack/Cell#9");
    // Closing is refused while a card is held, since the card would have no place to return to.
    MapInventory::Instance()->CloseInventory();
    EXPECT_TRUE(MapInventory::Instance()->IsOpen) << "not with a card in the hand";
    // Losing the focus ends the drag without a release, and the card returns to its old slot. The
    // later close succeeds only because the hand is empty again.
    Application::ChangeFocus(false);
    Run(0.1f);
    Application::ChangeFocus(true);
    Run(0.1f);
    EXPECT_EQ(At(*Hero().currentInventory, {1, 0}), "Jar Lid");
    MapInventory::Instance()->CloseInventory();
    EXPECT_FALSE(MapInventory::Instance()->IsOpen);
}

TEST_F(MapInventoryTest, TakesAlongACardThatIsTouchedOnTheWay) {
    Open();
    auto& card = Find("Items/Item#2").GetTransform();
    // A copy of the position relative to its parent. Pressing the card while the screen slides
    // away must not leave it displaced within the grid.
    vec3 place = card.LocalPosition();
    Tap("MapInventory/Close");
    Press("\"Jar Lid\"");
    Run(0.1f);
    Release();
    Run(1);
    EXPECT_EQ(card.LocalPosition(), place);
}

TEST_F(MapInventoryTest, AsksAboutTheGuestWhoseCardWasDragged) {
    Open();
    // The text stored with the card names its guest, and the card's look depends on it.
    Hero().AddItem({302, 0, R"({"MonsterID": "GnomeKing", "ZoneID": "Ruins_Easy"})"}, {2, 2}, false);
    Run(1.5f);
    Drag("Backpack/ItemNecronomicon", "Absorb");
    Wait("ConfirmDiscardPopup");
    Run(0.5f);
    for (auto* part : {"Name.Label.text", "Icon.Image.sprite"})
        EXPECT_EQ(Get("Card/Frame/Look/" + std::string(part)), Get("ItemNecronomicon/Look/" + std::string(part)))
            << part;
    // Equal looks alone would also pass if both cards had lost their guest, so one value is fixed
    // here.
    EXPECT_EQ(Get("Card/Frame/Look/Icon.Image.sprite"), R"("sticker:diploma")");
}

TEST_F(MapInventoryTest, TellsWhatTheHeroesGoldIsWorth) {
    constexpr int coinSock = 117;
    Open();
    Hero().Gold = 1000;
    Hero().AddItem(*ItemManager::GetClone(coinSock), false, false);
    // The card was added while the screen was open, so closing and opening again brings it into
    // view as the third in the backpack.
    Tap("MapInventory/Close");
    MapInventory::Instance()->OpenInventory();
    Run(1.5f);
    Tap("Backpack/Item#3");
    // 5% of 1000 gold is 50, so the text has to be worked out from the hero's present gold.
    Wait("\"+50 damage: 5% of your gold.\"");
}

// Three, five, five, two and five tenths.
TEST_F(MapInventoryTest, GivesALevelForWhatFillsTheBarExactly) {
    constexpr int straw = 118, sock = 117, spoon = 211;
    Open();
    Tap("MapInventory/Close");
    // Replaces the whole inventory with the straw. The other four then fill the free cells in
    // order, so the slots visited below give 0.3, 0.5, 0.5, 0.2 and 0.5.
    Hero().currentInventory->Init({3, 2}, {ItemSerializableData::Create({0, 0}, straw)});
    for (int id : {sock, sock, spoon, sock}) Hero().AddItem(*ItemManager::GetClone(id), false, false);
    MapInventory::Instance()->OpenInventory();
    Run(1.5f);
    for (vec2 slot : {vec2(0, 0), {1, 0}, {2, 0}, {0, 1}, {1, 1}}) {
        auto* card = MapInventory::Instance()->GetObject().GetInChildren<BackpackInventory>()->ItemAt(slot);
        // The path is asked from the card itself, because several cards here share a name.
        Drag(NumberedPath(card->GetObject()), "Absorb");
        Wait("ConfirmDiscardPopup");
        Tap("Yes");
        Gone("ConfirmDiscardPopup");
    }
    // 0.3 + 0.5 + 0.5 = 1.3 gives the first level and leaves 0.3, then 0.2 and 0.5 fill the bar to
    // exactly 1. Rounding in the sums must neither withhold the second level nor leave a
    // remainder.
    EXPECT_EQ(Hero().AbsorbLvl, 2);
    EXPECT_EQ(Hero().AbsorbEXP, 0);
}

TEST_F(MapInventoryTest, FeedsTheSlime) {
    Open();
    Drag("\"Toothpick\"", "Absorb");
    Wait("ConfirmDiscardPopup");
    // Saying no must return the card to its own slot, not just close the question.
    Tap("No");
    Gone("ConfirmDiscardPopup");
    EXPECT_EQ(At(*Hero().currentInventory, {2, 0}), "Toothpick");

    Drag("\"Toothpick\"", "Absorb");
    Wait("ConfirmDiscardPopup");
    Tap("Yes");
    Gone("ConfirmDiscardPopup");
    EXPECT_EQ(At(*Hero().currentInventory, {2, 0}), "");
    EXPECT_FLOAT_EQ(Hero().AbsorbEXP, 0.2f);

    // Five, three and two tenths more: the bar has been full once.
    float health = Hero().baseStats.MaxHP();
    for (auto* card : {"\"Cactus Shield\"", "\"Party Candle\"", "\"Jar Lid\""}) {
        Drag(card, "Absorb");
        Wait("ConfirmDiscardPopup");
        Tap("Yes");
        Gone("ConfirmDiscardPopup");
    }
    EXPECT_EQ(Hero().AbsorbLvl, 1);
    // 0.2 + 0.5 + 0.3 + 0.2 = 1.2: one level is taken off and 0.2 stays. Sums of floats are rarely
    // exact, hence the tolerance.
    EXPECT_NEAR(Hero().AbsorbEXP, 0.2f, 1e-5f);
    EXPECT_GT(Hero().baseStats.MaxHP(), health);
}

} // namespace
