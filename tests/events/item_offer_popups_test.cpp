// Cards on offer after a battle, taken with a finger.
#include "app/popup_manager.h"
#include "core/game_test.h"
#include "events/necronomicon_captured_souls_popup.h"
#include "events/pick_item_popup.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

namespace {

// Opens a map with a hero, puts offers before him and moves cards with a finger. Objects are found
// by their path, and #1 is the first of several with the same name.
class ItemOfferPopupsTest : public GameTest {
protected:
    void Open() {
        Start("Items");
        Wait("MapInventory");
        Run(1.5f);
        Tap("MapInventory/Close");
        // Dialogs of the map and of battles have cards: what is held is in front of them.
        Set("Held.Canvas.order", "105");
    }
    static int Count(const ItemData& data, int id) {
        // Counts cards with this id in one grid. A card in the other grid needs a second call.
        return int(
            std::count_if(data.itemData.begin(), data.itemData.end(), [&](auto& item) { return item.id == id; }));
    }
    NecronomiconCapturedSoulsPopup* OpenSouls() {
        auto* dialog =
            PopupManager::Instance()->OpenPopup<NecronomiconCapturedSoulsPopup>("NecronomiconCapturedSoulsPopup");
        // The dialog puts the souls that were picked into chosen, where the tests read them.
        dialog->Setup(chosen);
        Run(1.5f);
        return dialog;
    }
    std::vector<NecronomiconCapturedSoulData> chosen;
};

TEST_F(ItemOfferPopupsTest, GivesOneOfSeveralCardsForGood) {
    Open();
    // Stands in the hero's state as after a battle. Once a card is taken the list has to be empty,
    // or the offer would come again after a restart.
    Hero().PendingBattleRewardsPickItemOptions = {212, 115, 302, 303};
    auto* dialog = PopupManager::Instance()->OpenPopup<PickItemPopup>("PickItemPopup");
    std::vector<std::shared_ptr<ItemScriptable>> items;
    for (int id : Hero().PendingBattleRewardsPickItemOptions) items.push_back(ItemManager::GetClone(id));
    int picked = 0;
    dialog->OnItemPicked.Add(dialog, [&](auto item) { picked = item->ItemID; });
    dialog->Setup(items, Hero());
    Run(1.5f);

    Drag("Offers/Grid/Item#1", "\"Charcoal Crumb\""); // stays where it is
    EXPECT_EQ(picked, 0);
    Press("Offers/Grid/Item#1");
    // The card is held over the tab for a moment, which opens the backpack. Its cells can't be hit
    // before that.
    Move("BackpackTab");
    Run(0.4f);
    Move("Own/Backpack/Grid/Cell#9");
    Release();
    EXPECT_EQ(picked, 212);
    Gone("PickItemPopup");
    // The game is started anew so that the checks below read what was saved and not what was still
    // in memory.
    Kill();

    Open();
    EXPECT_EQ(Count(*Hero().currentBackpack, 212), 1);
    EXPECT_TRUE(Hero().PendingBattleRewardsPickItemOptions.empty());

    // Cards that the game doesn't know any more can't be chosen.
    PopupManager::Instance()->OpenPopup<PickItemPopup>("PickItemPopup")->Setup({nullptr}, Hero());
    // With nothing left to choose from, the dialog has to close by itself, or the player would be
    // stuck in it.
    Gone("PickItemPopup");
}

// Beside the cells a card is asked about, and a place is found for it.
TEST_F(ItemOfferPopupsTest, TakesWhatIsDroppedOnTheHerosSide) {
    Open();
    auto* dialog = PopupManager::Instance()->OpenPopup<PickItemPopup>("PickItemPopup");
    dialog->Setup({ItemManager::GetClone(212), ItemManager::GetClone(115)}, Hero());
    Run(1.5f);
    // Both grids are counted, since the card may land in either of them.
    int before = Count(*Hero().currentInventory, 212) + Count(*Hero().currentBackpack, 212);
    Press("Offers/Grid/Item#1");
    Run(0.1f);
    auto panel = Find("Own/Items").GetRect()->WorldBounds();
    // Just inside the corner of the panel, beside the grid. No object has this place for a name,
    // so the finger is moved by position.
    Input::Move(0, panel.min + vec2(12, 12));
    Run(0.1f);
    Release();
    Wait("ConfirmPickItemPopup");
    Run(0.5f);
    Tap("ConfirmPickItemPopup/Panel/Content/Yes");
    Gone("PickItemPopup");
    EXPECT_EQ(Count(*Hero().currentInventory, 212) + Count(*Hero().currentBackpack, 212), before + 1);

    // Also on cells that are taken.
    PopupManager::Instance()->OpenPopup<PickItemPopup>("PickItemPopup")->Setup({ItemManager::GetClone(115)}, Hero());
    Run(1.5f);
    Drag("Offers/Grid/Item", "PickItemPopup/Panel/Content/Own/Items/Grid/Item#1");
    Wait("ConfirmPickItemPopup");
}

// The backpack takes it when the fighting cells are full, though it was dropped on them.
TEST_F(ItemOfferPopupsTest, SaysWhereACardGoes) {
    Open();
    auto& hero = Hero();
    // Makes room among the fighting cells, so that the first of the three answers is possible.
    hero.currentInventory->RemoveItem({2, 1});
    auto take = [&] {
        PopupManager::Instance()->OpenPopup<PickItemPopup>("PickItemPopup")->Setup({ItemManager::GetClone(115)}, hero);
        Run(1.5f);
        Drag("Offers/Grid/Item", "PickItemPopup/Panel/Content/Own/Items/Grid/Item#1");
        Wait("ConfirmPickItemPopup");
        Run(0.5f);
        // The question has to be read before Yes is tapped, because the popup closes then.
        auto question = Get("ConfirmPickItemPopup/Panel/Content/Text.Label.text");
        Tap("ConfirmPickItemPopup/Panel/Content/Yes");
        Gone("PickItemPopup");
        return question;
    };
    EXPECT_THAT(take(), testing::HasSubstr("It joins your fighting cards."));
    EXPECT_EQ(Count(*hero.currentInventory, 115), 1);

    while (hero.currentInventory->FirstFreePlace(vec2(1))) hero.AddItem(*ItemManager::GetClone(212), false, false);
    // No single cell is free among the fighting cells any more, but the backpack still has room.
    EXPECT_THAT(take(), testing::HasSubstr("It goes into your backpack."));
    EXPECT_EQ(Count(*hero.currentBackpack, 115), 1);

    // AddItem returns false once neither grid takes another card. The offer can still be accepted,
    // and the player is then asked to make room.
    while (hero.AddItem(*ItemManager::GetClone(212), false, false)) {}
    EXPECT_THAT(take(), testing::HasSubstr("You will have to make room."));
    Wait("NoSpacePopup");
}

TEST_F(ItemOfferPopupsTest, KeepsTheGuestsThatWereChosenAndSwallowsTheOthers) {
    Open();
    // Two guests share the card 302, so the id alone can't tell them apart. The tests go by
    // MonsterID.
    Hero().PendingNecronomiconTrappedSouls = {{302, 1, "GnomeKing", "Ruins_Easy", 0},
                                              {302, 1, "MossSnail", "Ruins_Easy", 0},
                                              {301, 1, "PantryAnt", "Ruins_Easy", 0}};
    OpenSouls();
    Press("Offers/Grid/ItemNecronomicon#2");
    Move("BackpackTab");
    Run(0.4f);
    Move("Own/Backpack/Grid/Cell#9");
    Release();
    // An ASSERT, because the next line reads the first entry and must not run on an empty list.
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_EQ(chosen[0].MonsterID, "MossSnail");
    Kill();

    Open(); // only those who still wait are asked again
    ASSERT_EQ(Hero().PendingNecronomiconTrappedSouls.size(), 2u);
    EXPECT_EQ(Hero().PendingNecronomiconTrappedSouls[0].MonsterID, "GnomeKing");
    OpenSouls();
    Tap("Panel/Done");
    EXPECT_EQ(Get("Own/BackpackTab.ViewButton.interactable"), "true") << "it would look open, too";
    Run(1.2f);
    // GnomeKing and PantryAnt are swallowed and bring 0.5 between them.
    EXPECT_FLOAT_EQ(Hero().AbsorbEXP, 0.5f);
    Gone("NecronomiconCapturedSoulsPopup");
    EXPECT_TRUE(Game().CurrentPlayerState()->PendingNecronomiconTrappedSouls.empty());
    // One 302 is the snail's, kept earlier. A second would mean that the king was given as well as
    // swallowed.
    EXPECT_EQ(Count(*Hero().currentBackpack, 302), 1);
    EXPECT_EQ(Count(*Hero().currentBackpack, 301), 0);
}

} // namespace
