// Shops, campfires, chests and enemies of the map, as a finger uses them, also after the game was killed.
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/asset_data_manager.h"
#include "core/quest_events.h"
#include "engine/numbers.h"
#include "engine/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/chest_popup.h"
#include "events/pick_reward_popup.h"
#include "events/run_fixture.h"
#include "events/shop_popup.h"
#include "events/upgrade_popup.h"
#include "items/backpack_inventory.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "items/item_tool_tip.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"

namespace {

// Works the map's dialogs by simulated touches and compares the hero's state before and after. A
// test enters the map, opens a popup from a tile or through the map UI, taps or drags widgets
// named by path, and lets time run between steps. Kill followed by EnterMap starts the game over,
// so what is read afterwards must have been stored. The hero, popups and cards are looked up
// afresh after that, and only copied values are carried across.
class MapStopsTest : public RunMapTest {
protected:
    // Goes row by row, so the first id belongs to the card the tests drag as Item#1. Two cards of
    // the same kind give the same id twice.
    static std::vector<int> Ids(const BackpackInventory& grid) {
        std::vector<int> ids;
        for (auto* card : grid.ItemsByRow()) ids.push_back(card->itemInfo->ItemID);
        return ids;
    }
    // The cast to a reference throws if the dialog is of another type, so a wrong popup fails here
    // and not at a later member access.
    ShopPopup& OpenShop() { return dynamic_cast<ShopPopup&>(*OpenTileDialog("ShopPopup")); }
    // The question is the name of the popup and also the start of the path to its button. It
    // returns only after the popup is gone, so the checks that follow see the finished purchase.
    void Confirm(const std::string& question) {
        Wait(question);
        Run(0.4f);
        Tap(question + "/Panel/Content/Yes");
        Gone(question);
    }
};

TEST_F(MapStopsTest, ACampfireHealsOnceOrMakesStronger) {
    EnterMap();
    auto& stats = Hero().baseStats;
    // A copy, while stats is a reference: later reads of stats show live values that can be
    // compared with the old maximum.
    float most = stats.MaxHP();
    // Below the maximum, so that healing shows and leaving by Later can be told from resting.
    stats.CurrentHP = most - 5;
    OpenTileDialog("RestPopup");
    Tap("Panel/Bottom/Later");
    Gone("RestPopup");
    EXPECT_EQ(stats.CurrentHP, most - 5);
    OpenTileDialog("RestPopup");
    Tap("Panel/Rest");
    Gone("RestPopup");
    EXPECT_EQ(stats.CurrentHP, most);
    EXPECT_TRUE(Hero().HasTakenAnyCampfire);
    OpenTileDialog("RestPopup");
    Tap("Panel/Eat");
    Gone("RestPopup");
    EXPECT_EQ(stats.MaxHP(), most + 5);
    Kill();
    EnterMap();
    // Resting had brought health to the old maximum, so eating must have raised the current health
    // by 5 as well as the limit.
    EXPECT_EQ(Hero().baseStats.CurrentHP, most + 5);

    Hero().baseStats.CurrentHP = 3;
    OpenTileDialog("RestCursedPopup");
    Tap("Panel/Eat");
    EXPECT_EQ(Hero().DefeatedReason, "Died by Cursed Rest Popup: Max HP Reduced");
    Wait("ResurrectPopup");
}

TEST_F(MapStopsTest, AShopTellsWhyACardStaysWhereItIs) {
    EnterMap();
    // Without any gold the shortfall is the whole price, so the message must name exactly the
    // price read below.
    Hero().Gold = 0;
    int price = OpenShop().Inventory->ItemsByRow()[0]->Price();
    // The drag is done in single steps because the finger has to rest over the counter before it
    // lets go.
    Press("Goods/Grid/Item#1");
    Move("Goods/Counter");
    Run(1.5f); // as long as it takes to open a preview
    Release();
    Wait("\"You are " + std::to_string(price) + " gold short.\"");
    // Neither a preview nor a purchase question may have opened over the shop.
    EXPECT_EQ(PopupManager::Instance()->CurrentActivePopup()->GetObject().name, "ShopPopup");
}

TEST_F(MapStopsTest, AShopKeepsWhatIsLeftOfItsStock) {
    EnterMap();
    Hero().Gold = 500;
    auto& shop = OpenShop();
    // A snapshot taken before the sale; its first id is the card bought below.
    auto stock = Ids(*shop.Inventory);
    ASSERT_GE(stock.size(), 3u);
    // Read before buying, because the card then leaves the shop's grid.
    int price = shop.Inventory->ItemsByRow()[0]->Price();
    Drag("Goods/Grid/Item#1", "Goods/Counter");
    Confirm("ConfirmBuyPopup");
    EXPECT_EQ(Hero().Gold, float(500 - price));
    EXPECT_EQ(CountItems(stock[0]), 1);
    Tap("AnvilTab");
    Run(0.5f);
    EXPECT_EQ(Find("Own/Items/Grid").Get<BackpackInventory>()->Items().size(), Hero().currentInventory->itemData.size())
        << "the anvil knows what was just bought";
    Kill();

    EnterMap();
    EXPECT_EQ(Hero().Gold, float(500 - price));
    EXPECT_EQ(CountItems(stock[0]), 1);
    Wait("ShopPopup"); // it was open
    Run(1);
    auto& again = *Scenes::FindFirst<ShopPopup>();
    // Removes one entry by position, not by id, so a second card of the same kind would still be
    // expected in the shop.
    stock.erase(stock.begin());
    EXPECT_THAT(Ids(*again.Inventory), testing::UnorderedElementsAreArray(stock));

    Hero().Gold = 5000;
    // Takes the first card again and again instead of iterating, since each removal changes the
    // list being walked.
    while (!again.Inventory->Items().empty()) {
        auto* card = again.Inventory->Items()[0];
        again.Inventory->RemoveItem(card->slotPosition, true);
    }
    Run(0.2f);
    Wait("Shop/Closed");
    Tap("ShopPopup/Panel/Close");
    Gone("ShopPopup");
    EXPECT_TRUE(OpenShop().Inventory->Items().empty()) << "nobody fills it again";
}

TEST_F(MapStopsTest, PerksMakeShopsCheaper) {
    EnterMap();
    Hero().Gold = 500;
    // Both perks are added before the shop opens. Together they make the first purchase free and
    // the later ones a quarter cheaper.
    for (int perk : {1331, 1332}) Hero().AddPerk(AssetDataManager::Instance()->AllPerksByID().at(perk), false);
    auto* cards = OpenShop().Inventory.Get();
    for (auto* card : cards->Items()) EXPECT_EQ(card->Price(), 0);
    Drag("Goods/Grid/Item#1", "Goods/Counter");
    Confirm("ConfirmBuyPopup");
    EXPECT_EQ(Hero().Gold, 500);
    for (auto* card : cards->Items()) {
        // A fresh clone gives the cost without perks. At a cost of 12 the discount is 3, so the
        // card must show 9.
        int whole = ItemManager::GetClone(card->itemInfo->ItemID)->goldCost();
        EXPECT_EQ(card->Price(), whole - Round(float(whole) * 0.25f));
    }
    Tap("ShopPopup/Panel/Close");
    Gone("ShopPopup");
    EXPECT_GT(OpenShop().Inventory->Items()[0]->Price(), 0) << "only once";
}

TEST_F(MapStopsTest, DialogsStepAsideForTheBackpack) {
    EnterMap();
    OpenTileDialog("RestPopup");
    Tap("Backpack/Button");
    Run(0.6f);
    Drag("Inventory/Items/Item#1", "Inventory/Backpack/Cell#9");
    // Exactly one card, so the backpack must have been empty and the drag must have worked with
    // the campfire dialog still open.
    EXPECT_EQ(Hero().currentBackpack->itemData.size(), 1u);
    Press("Inventory/Items/Item#1");
    Run(1.2f);
    Release();
    Run(0.5f);
    Tap("ItemPreviewPopup/Panel/Close"); // what the backpack shows lies in front of it
    Run(0.6f);
    PressKey(Key::Back); // closes what lies in front, one at a time
    Run(0.6f);
    EXPECT_EQ(PopupManager::Instance()->CurrentActivePopup()->GetObject().name, "RestPopup");
    Tap("RestPopup/Panel/Bottom/Later");
    Gone("RestPopup");
    // With no dialog left to close, the same key opens the settings.
    PressKey(Key::Back);
    Run(0.6f);
    EXPECT_EQ(PopupManager::Instance()->CurrentActivePopup()->GetObject().name, "SettingsPopup");
}

TEST_F(MapStopsTest, AFoesCardsCantBeTakenIntoTheBackpack) {
    EnterMap();
    // Collects the ids of both grids in stored order, so a card that is lost, gained or moved
    // between them changes the result.
    auto cards = [] {
        std::vector<int> ids;
        for (auto* grid : {Hero().currentInventory.get(), Hero().currentBackpack.get()})
            for (auto& item : grid->itemData) ids.push_back(item.id);
        return ids;
    };
    auto before = cards();
    auto* foe = Map::Instance()->mapUI->OpenPopup("EncounterPopup");
    foe->SetupEnemy(Meet({"MouseThief"}, false), false);
    foe->Setup(Tile());
    Run(1);
    Tap("Backpack/Button");
    Run(0.6f);
    // The hero's card is dropped on one of the foe's, so an exchange in either direction would
    // show in the list.
    Drag("Inventory/Items/Item#1", "EncounterPopup/Panel/Content/Cards/Grid/Item#1");
    EXPECT_EQ(cards(), before) << "nobody gives theirs away before the fight";
}

TEST_F(MapStopsTest, TheAnvilMakesABetterCardForGold) {
    EnterMap();
    Hero().Gold = 500;
    constexpr int butterKnife = 211, breadKnife = 212;
    ASSERT_EQ(CountItems(butterKnife), 1);
    OpenShop();
    Tap("AnvilTab");
    Run(0.5f);
    Drag("Own/Items/Grid/Item#1", "Own/Items/Grid/Cell#6"); // not there yet
    // Moving the butter knife within the grid renumbered it: what was Item#1 a step ago is now
    // Item#3.
    Drag("Own/Items/Grid/Item#3", "Table/Place");           // it is the newest one there now
    Run(0.3f);
    Tap("Anvil/Upgrade");
    Tap("Anvil/Upgrade");
    EXPECT_EQ(CountItems(butterKnife), 0);
    EXPECT_EQ(CountItems(breadKnife), 1);
    // The whole charge is twice the gold cost of the better card. At a cost of 30, 60 would be
    // paid and 440 left.
    EXPECT_EQ(Hero().Gold, float(500 - 2 * ItemManager::GetClone(breadKnife)->goldCost()));
    Kill();
    EnterMap();
    EXPECT_EQ(CountItems(breadKnife), 1);
}

TEST_F(MapStopsTest, AChestIsOpenedOnceAndItsRewardWaits) {
    EnterMap();
    OpenTileDialog("ChestPopup");
    Tap("Panel/Content/Open");
    Run(1);
    Wait("PickRewardPopup");
    Run(0.5f);
    // Copied, because the reroll replaces the hero's list and the old options are needed for
    // comparison.
    auto options = Hero().PendingPickItemRewardOptions;
    ASSERT_EQ(options.size(), 2u);
    auto rarity = ItemManager::GetClone(options[0])->rarity;
    Tap("Content/Reroll");
    Run(0.5f);
    auto others = Hero().PendingPickItemRewardOptions;
    // Each new option must have the rarity of the first offer and must not be one of the old ones.
    for (int id : others) {
        EXPECT_EQ(ItemManager::GetClone(id)->rarity, rarity);
        EXPECT_THAT(options, testing::Not(testing::Contains(id)));
    }
    Kill();
    EnterMap(); // asks again for the same
    Wait("PickRewardPopup");
    EXPECT_EQ(Hero().PendingPickItemRewardOptions, others);
    // The reroll stays spent after the restart, so killing the game doesn't give another one.
    EXPECT_FALSE(Find("Content/Reroll").IsActive());

    Press("PickRewardPopup/Panel/Content/Offers/Grid/Item#1");
    Move("Own/BackpackTab");
    // The finger waits on the tab with the card held, so that the backpack's cells are there
    // before it moves on to one.
    Run(0.4f);
    Move("Own/Backpack/Grid/Cell#1");
    Release();
    Gone("PickRewardPopup");
    // Counted instead of taken as one, since the hero may have owned such a card before. The same
    // number after the restart shows the reward was given once.
    int had = CountItems(others[0]);
    EXPECT_GE(had, 1);
    EXPECT_FALSE(Hero().PendingPickItemReward);
    Kill();
    EnterMap();
    EXPECT_EQ(CountItems(others[0]), had);
    EXPECT_FALSE(Hero().PendingPickItemReward);
}

TEST_F(MapStopsTest, OfTwoRewardsTheSlimeGetsWhatIsLeft) {
    EnterMap();
    // Opens the popup without a chest, so the offers are fixed: 211 first, then 214.
    auto open = [&] {
        auto* rewards = PopupManager::Instance()->OpenPopup<PickRewardPopup>("PickRewardPopup");
        rewards->Setup({ItemManager::GetClone(211), ItemManager::GetClone(214)}, "NormalChest", false);
        Run(1);
    };
    open();
    // Nothing has been taken yet, and closing takes two taps. Further down, after one card was
    // taken, a single tap is enough.
    Tap("PickRewardPopup/Panel/Close");
    Tap("PickRewardPopup/Panel/Close");
    Gone("PickRewardPopup");
    EXPECT_FLOAT_EQ(Hero().AbsorbEXP, 0.2f);

    Hero().AddPerk(AssetDataManager::Instance()->AllPerksByID().at(639816), false); // greedy: takes both
    open();
    Press("PickRewardPopup/Panel/Content/Offers/Grid/Item#1");
    Move("Own/BackpackTab");
    Run(0.4f);
    Move("Own/Backpack/Grid/Cell#1");
    Release();
    EXPECT_THAT(Hero().PendingPickItemRewardOptions, testing::ElementsAre(214));
    Run(0.5f);
    Tap("PickRewardPopup/Panel/Close");
    Gone("PickRewardPopup");
    // Another 0.2 on top of the first, although only one card was left this time instead of two.
    EXPECT_FLOAT_EQ(Hero().AbsorbEXP, 0.4f);
    EXPECT_FALSE(Hero().PendingPickItemReward);
}

TEST_F(MapStopsTest, OwedUpgradesFollowOneAnother) {
    EnterMap();
    // Looks the hero up at each call and returns a reference, so it can set the counter and still
    // reads the right hero after the restart.
    auto owed = []() -> int& { return Hero().PendingPerkSmithsHammerUpgradePopupCount; };
    owed() = 2;
    Hero().Gold = 0;
    UpgradePopup::OpenForOwed("UpgradePopup No Ignore", 2);
    Run(1);
    Tap("Content/Skip");
    EXPECT_EQ(owed(), 1);
    // Skipping uses up one of the two upgrades and pays 25 gold.
    EXPECT_EQ(Hero().Gold, 25);
    Kill();
    EnterMap();
    // The second upgrade opens by itself, as the stored counter is still 1.
    Wait("UpgradePopup No Ignore");
    Drag("Own/Items/Grid/Item#1", "Anvil/Place");
    Run(0.3f);
    Tap("Content/Upgrade");
    Gone("UpgradePopup No Ignore");
    EXPECT_EQ(owed(), 0);
    EXPECT_EQ(CountItems(212), 1);
}

TEST_F(MapStopsTest, CardsOfEnemiesTellHowHardTheyHitThemselves) {
    EnterMap();
    // Returns the tooltip text of the thief's first card at the given map level. The level is set
    // before the encounter is built, and the text is copied before the popup closes.
    auto blowOfAThief = [&](int mapLevel) {
        Record().mapLevel = mapLevel;
        auto* popup = Map::Instance()->mapUI->OpenPopup("EncounterPopup");
        std::vector enemies{AssetDataManager::Instance()->GetEnemy("MouseThief")};
        popup->SetupEnemy(std::make_shared<EncounterData>(enemies, "RuinsEnviroment", false, false, 1), false);
        Run(1);
        Tap("EncounterPopup/Panel/Content/Cards/Grid/Item#1");
        Run(0.3f);
        auto text = Scenes::FindFirst<ItemToolTipAction>()->GetObject().GetInChildren<Label>()->text;
        popup->CloseInstant();
        Run(0.1f);
        return text;
    };
    auto blow = blowOfAThief(0);
    Hero().baseStats.AddPerk(Definitions::Find<Perk>("Perks/StrongBroth"));
    EXPECT_EQ(blowOfAThief(0), blow) << "the hero's perk is no help to the enemy";
    EXPECT_NE(blowOfAThief(3), blow) << "later ones are awake";
}

TEST_F(MapStopsTest, EnemiesAreLookedAtLeftAndFought) {
    EnterMap();
    // Two enemies, so there is something to page through. With fromEvent the fight can't be
    // declined.
    auto open = [&](bool fromEvent) {
        auto* popup = Map::Instance()->mapUI->OpenPopup("EncounterPopup");
        auto& registry = *AssetDataManager::Instance();
        popup->SetupEnemy(std::make_shared<EncounterData>(
                              std::vector{registry.GetEnemy("PebbleToad"), registry.GetEnemy("MossSnail")},
                              "RuinsEnviroment", false, false, 1),
                          fromEvent);
        popup->Setup(Tile());
        Run(1);
    };
    open(false);
    Wait("\"Pebble Toad\"");
    // Going back from the first enemy wraps round to the last, and going on from there returns to
    // the first.
    Tap("Content/Previous");
    Wait("\"2/2\"");
    Wait("\"Moss Snail\"");
    Tap("Content/Next");
    Wait("\"1/2\"");
    Tap("Buttons/Leave");
    Gone("EncounterPopup");
    // Looking and leaving must not store an encounter; only choosing to fight does, as checked at
    // the end.
    EXPECT_FALSE(Game().EncounterData);

    open(true);
    EXPECT_FALSE(Find("EncounterPopup/Panel/Content/Buttons/Leave").IsActive());
    Tap("Buttons/Fight");
    Wait("Battle", 10);
    EXPECT_TRUE(Game().EncounterData);
}

} // namespace
