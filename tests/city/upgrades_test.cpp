// What gold and goods buy in the city, and that it holds.
#include <fstream>

#include "battle/combatants/pet_scriptable.h"
#include "city/armory_item_scriptable.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/shrine.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_test.h"
#include "core/quest_events.h"
#include "core/resources_manager.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"
#include "engine/ui/scroll_view.h"
#include "quests/quest_manager.h"
#include "support/finger.h"
#include "zones/zone_definition.h"

namespace {

// The fixture is Referable as well, so that it can hand itself to a city event as the listener.
// Purchases are made by tapping through the panels, and most tests then restart the game or read
// the account to see that a purchase holds.
class CityUpgradesTest : public GameTest, public Referable {
protected:
    static constexpr int armory = 38618, deeperBasin = 38614, stable = 32964, mill = 454366, tavern = 38620,
                         soupBowl = 34868, thirdThought = 4382724;

    // The second gives the panel time to open before something in it is tapped.
    void Open(const std::string& building) {
        Tap("Bar/" + building);
        Run(1);
    }
    // In the order of purchase, which ElementsAre relies on. It refers to the account of the
    // moment, so call it anew after a restart.
    static const std::vector<int>& Built() { return Account().TownHallUpgrades.PurchasedUpgrades; }
};

TEST_F(CityUpgradesTest, ABuildingIsPaidAndRises) {
    EnterCity([](GameState& account) { account.Gold = 120; });
    int finished = 0;
    CityManager::Instance()->OnUnlockSequenceCompleted.Add(this, [&](auto&) { finished++; });
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build");
    // Input is off from the tap until the scene of the rising building is over, while gold and
    // building are booked at once: 120 - 50 = 70. A player who leaves during the scene loses
    // nothing.
    EXPECT_FALSE(PointerSystem::IsEnabled());
    EXPECT_EQ(Account().Gold, 70);
    EXPECT_THAT(Built(), testing::ElementsAre(armory));
    Run(2.4f);
    EXPECT_TRUE(Find("ArmoryPanel").IsActiveInTree());
    // The armory is on show after 2.4 seconds, but the scene isn't over yet. Its end is reported
    // once, within the next 1.5 seconds, and input returns with it.
    EXPECT_EQ(finished, 0);
    Run(1.5f);
    EXPECT_EQ(finished, 1);
    EXPECT_TRUE(PointerSystem::IsEnabled());

    Kill();
    EnterCity();
    EXPECT_EQ(Account().Gold, 70);
    EXPECT_THAT(Built(), testing::ElementsAre(armory));
}

TEST_F(CityUpgradesTest, WhatCanBePaidStandsAboveWhatIsTooDear) {
    EnterCity([](GameState& account) {
        account.Gold = 640;
        account.resources.ResourcesMap() = {{"Wood", 48}, {"Stone", 31}};
        account.zonesCompleted = {"Ruins_Easy", "Patch_Easy"};
        account.TownHallUpgrades.PurchasedUpgrades = {armory, tavern, 5102};
    });
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build"); // the deeper Basin, which opens many others
    // Long enough for the scene, during which taps would be ignored. The scene leads away from the
    // town hall, so it is opened again below.
    Run(4);
    Open("TownHall");
    // Rows are counted in the order they are shown, so #1 and #2 are what can be paid now. The
    // third is too dear and therefore carries no mark on its button.
    EXPECT_EQ(Get("UpgradeRow#1/Open/Title.Label.text"), "\"The Coffee Mill\"");
    EXPECT_EQ(Get("UpgradeRow#2/Open/Title.Label.text"), "\"The Matchbox Stable\"");
    EXPECT_FALSE(Find("UpgradeRow#3/Open/Build/News").IsActiveInTree());
}

TEST_F(CityUpgradesTest, QuestsCountFromThePurchaseOn) {
    EnterCity([](GameState& account) {
        account.Gold = 1000;
        account.resources.ResourcesMap() = {{"Wood", 100}, {"Stone", 100}};
        account.zonesCompleted = {"Ruins_Easy"};
        account.TownHallUpgrades.PurchasedUpgrades = {armory, deeperBasin, mill, tavern, stable};
    });
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build"); // the path to the Patch
    Run(6);
    // The victory is reported directly, without playing the zone. The quest has to be counting
    // although the tavern wasn't opened after the purchase.
    QuestEvents::Instance()->OnZoneCompleted.Raise(*Definitions::Find<ZoneDefinition>("Zones/Patch/Patch_Easy"),
                                                   "WARRIOR");
    EXPECT_EQ(Account().QuestsState.GetQuestProgress("Quest_Patch"), 1) << "nobody has looked into the tavern";
}

TEST_F(CityUpgradesTest, WhatIsLockedSaysWhy) {
    EnterCity();
    Tap("Bar/Tavern");
    Run(0.3f);
    // A locked building still answers a tap on its tab, with a hint that names what to build.
    Wait("\"Build it in the town hall: The Teacup\"");
    Tap("NewHero/Class");
    Run(0.5f);
    Tap("\"Thief\"");
    Run(0.3f);
    Wait("\"Thief: Build the Upturned Teacup.\"");
    // Back closes the list of classes and leaves the player in the city, where the next checks go
    // on.
    PressKey(Key::Back);
    Gone("Panels/ShrinePanel/Classes");
    EXPECT_FALSE(Find("Pet/Change").IsActiveInTree()) << "there is nobody to come along";
    Open("TownHall");
    EXPECT_NO_THROW(Find("\"First win the Broken Wall in the morning.\""));
}

TEST_F(CityUpgradesTest, ABuildingLeadsWhereItsTabDoes) {
    EnterCity();
    // Checked beforehand, because a panel that was open from the start would make the tap prove
    // nothing.
    EXPECT_FALSE(Find("TownHallPanel").IsActiveInTree());
    Tap("Buildings/TownHall");
    Run(1);
    EXPECT_TRUE(Find("TownHallPanel").IsActiveInTree());
}

TEST_F(CityUpgradesTest, AHastyFingerPaysOnce) {
    EnterCity([](GameState& account) {
        account.Gold = 1000;
        account.resources.ResourcesMap() = {{"Stone Bricks", 100}};
        account.TownHallUpgrades.PurchasedUpgrades = {armory, deeperBasin, mill, tavern, stable, soupBowl};
    });
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build"); // the third thought, which plays no scene
    // Without a scene input stays on, so this tap does get through. One payment is 250 gold and 8
    // bricks: 1000 becomes 750 and 100 becomes 92, and the upgrade is listed once.
    Tap("UpgradeRow#1/Open/Build");
    Run(1);
    EXPECT_THAT(Built(), testing::ElementsAre(armory, deeperBasin, mill, tavern, stable, soupBowl, thirdThought));
    EXPECT_EQ(Account().Gold, 750);
    EXPECT_EQ(Account().resources.ResourcesMap()[0].amount, 92);
}

TEST_F(CityUpgradesTest, InputComesBackWhenTheCityIsLeftInTheMiddle) {
    EnterCity([](GameState& account) { account.Gold = 120; });
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build");
    // Leaves before the scene can report its end, so input has to be given back by the leaving
    // itself. Otherwise the menu would be dead to taps.
    Game().GoToMenu();
    Run(2);
    EXPECT_TRUE(PointerSystem::IsEnabled());
}

TEST_F(CityUpgradesTest, TheArmoryMakesHeroesBetterAtOnceAndForGood) {
    EnterCity([](GameState& account) {
        account.Gold = 105; // exactly
        account.TownHallUpgrades.PurchasedUpgrades = {armory};
    });
    auto& basin = CityManager::Instance()->Shrine();
    // Both are copies from before the purchases, since the hero is changed by them and is loaded
    // anew after the restart.
    float health = basin.CurrentHero()->currentStats.BaseMaxHp;
    auto items = basin.CurrentHero()->Inventory;
    Open("Armory");
    Tap("Buttons/Buy");
    // The hero who already stands in the Basin gets the bonus at once, not just the next one to
    // arrive.
    EXPECT_EQ(basin.CurrentHero()->currentStats.BaseMaxHp, health + 5);
    Run(1);
    Tap("ArmoryTile#4"); // has to wait for the next one
    EXPECT_FALSE(Find("Buttons/Buy").IsActiveInTree());
    Tap("ArmoryTile#3");
    Run(1);
    Tap("Buttons/Buy");
    // No time passes after the second purchase, so it has to be saved within the tap.
    Kill();

    EnterCity();
    EXPECT_EQ(Account().Gold, 0);
    EXPECT_EQ(Account().ArmoryUpgrades.WeaponTierWarriorLevel, 1);
    auto& hero = *CityManager::Instance()->CurrentSummon();
    // Still 5 more and not 10: loading the hero must not add the bonus a second time.
    EXPECT_EQ(hero.currentStats.BaseMaxHp, health + 5);
    // The better weapon tier changes what the hero carries, so the first item is no longer the one
    // copied above.
    EXPECT_NE(hero.Inventory.front().id, items.front().id);
}

TEST_F(CityUpgradesTest, TheArmoryFeedsOnlyPetsThatAreThere) {
    EnterCity([](GameState& account) {
        account.Gold = 500;
        account.TownHallUpgrades.PurchasedUpgrades = {armory};
    });
    // Opens the armory and taps its tab for pets, which has another name as long as there is no
    // stable.
    auto tapsPets = [&](const char* tab) {
        Open("Armory");
        Tap(tab);
        Run(1);
    };
    tapsPets("ArmoryPanel/NoPets");
    EXPECT_NO_THROW(Find("\"Build the Matchbox Stable.\""));
    // Besides the hint, the armory has to stay on the side of the heroes.
    EXPECT_TRUE(Find("ArmoryPanel/Hero").IsActiveInTree());
    Kill();

    EnterCity([](GameState& account) { account.TownHallUpgrades.PurchasedUpgrades = {armory, stable}; });
    tapsPets("ArmoryPanel/Pets");
    Tap("Buttons/Buy"); // the first that is chosen is for who is there
    EXPECT_EQ(Account().ArmoryUpgrades.PetsArmoryUpgrades.BatArmoryUpgrades.ExtraHP, 6);
    for (auto* forPetsToCome : {"ArmoryPetTile#1", "ArmoryPetTile#3"}) {
        // The tiles can be chosen and looked at, but there is nothing to buy for a pet that hasn't
        // been won.
        Tap(forPetsToCome);
        Run(1);
        EXPECT_FALSE(Find("Buttons/Buy").IsActiveInTree());
    }
    Account().PetsState.AllUnlockedPetsIDs = {"dog"};
    // The dog was written straight into the account, with no purchase to save it, so the test does
    // so itself before the restart.
    Saves().SaveGameState();
    Kill();

    EnterCity();
    tapsPets("ArmoryPanel/Pets");
    // The same tile that offered nothing above can be paid for now that the dog is there.
    Tap("ArmoryPetTile#1");
    Run(1);
    Tap("Buttons/Buy");
    EXPECT_EQ(Account().ArmoryUpgrades.PetsArmoryUpgrades.DogArmoryUpgrades.ExtraHP, 6);
}

TEST_F(CityUpgradesTest, TheHeroOfARunIsLeftAsHeIs) {
    EnterCity([](GameState& account) {
        account.Gold = 500;
        account.TownHallUpgrades.PurchasedUpgrades = {armory};
        account.currentDeravState = NewHero();
        // A maximum and a current life that differ from a fresh hero's, so that any recalculation
        // or healing by the armory would show.
        account.currentDeravState->currentStats.BaseMaxHp = 99; // campfires
        account.currentDeravState->currentStats.CurrentHP = 7;
    });
    // This is the hero of the run himself and not a copy, so the checks below see whatever the
    // purchases do to him. The last one asks that the city still shows the same hero.
    auto hero = Game().CurrentPlayerState();
    auto items = hero->Inventory.size();
    Open("Armory");
    Tap("Buttons/Buy");
    Run(0.5f);
    Tap("ArmoryTile#3");
    Run(0.5f);
    Tap("Buttons/Buy");
    EXPECT_EQ(hero->currentStats.BaseMaxHp, 99);
    EXPECT_EQ(hero->currentStats.CurrentHP, 7);
    EXPECT_EQ(hero->Inventory.size(), items);
    EXPECT_EQ(CityManager::Instance()->CurrentSummon(), hero);
}

TEST_F(CityUpgradesTest, TheMillGrindsAndSells) {
    EnterCity([](GameState& account) {
        account.Gold = 17;
        account.resources.ResourcesMap() = {{"Wood", 100}, {"Stone", 7}};
        account.TownHallUpgrades.PurchasedUpgrades = {mill};
    });
    auto amount = [](const char* name) { return ResourcesManager::Instance()->GetResources(name)->GameStateAmount(); };
    Open("Refinery");
    // "All" is limited by the gold as well as by the wood: 100 wood would do for more, but 17 gold
    // is all there is, and the dialog names the whole of it.
    Tap("RefinementRow#1/Amount/All");
    Tap("RefinementRow#1/Amount/Go");
    Run(0.5f);
    EXPECT_EQ(Find("ConfirmRefinePopup/Panel/Content/Gold").Get<Label>()->text, "<sprite name=coin> -17");
    Tap("Content/No");
    Run(0.5f);
    // The price is taken on "Yes". Until then the dialog only shows it.
    EXPECT_EQ(Account().Gold, 17);

    Tap("RefinementRow#1/Amount/Go");
    Run(0.5f);
    // The event makes the city refresh while the dialog is open. The amount that the player is
    // asked to confirm must survive that.
    CityBus().Dispatch(OnStateModificatedEvent()); // another day has begun meanwhile
    Tap("Content/Yes");
    Run(0.5f);
    // 17 / 3 = 5.67, which becomes 6. At two wood each that takes 12, hence 88 below, and the gold
    // ends at 0 instead of falling below it.
    EXPECT_EQ(amount("Wooden Planks"), 6); // 17 gold at 3 each, rounded
    EXPECT_EQ(amount("Wood"), 88);
    EXPECT_EQ(Account().Gold, 0);

    Tap("SaleChoice#2");
    // Each tap adds one, so two stones are sold at one gold each: 7 becomes 5 and 0 becomes 2.
    Tap("SaleRow/Amount/More");
    Tap("SaleRow/Amount/More");
    Tap("SaleRow/Amount/Go");
    Run(0.5f);
    Tap("Content/Yes");
    Kill();
    EnterCity();
    EXPECT_EQ(amount("Stone"), 5);
    EXPECT_EQ(Account().Gold, 2);
}

TEST_F(CityUpgradesTest, OnePetComesAlongAsAnItem) {
    EnterCity([](GameState& account) {
        account.thiefUnlocked = true;
        account.TownHallUpgrades.PurchasedUpgrades = {deeperBasin, stable};
        account.PetsState.AllUnlockedPetsIDs = {"dog"};
    });
    auto pets = [] {
        auto& hero = *CityManager::Instance()->CurrentSummon();
        // Each item carried, in the inventory or in the backpack, has one record. Swapping pets
        // has to add and remove both together, so this is checked whenever the pets are counted.
        EXPECT_EQ(hero.itemPersistantData.size(), hero.Inventory.size() + hero.backPack.size());
        std::vector<std::string> ids;
        // Pets travel as items. An item whose id isn't in the map of pets is ordinary gear and is
        // passed over.
        for (auto& item : hero.Inventory)
            if (auto pet = AssetDataManager::Instance()->AllPetsByItemID().find(item.id);
                pet != AssetDataManager::Instance()->AllPetsByItemID().end())
                ids.push_back(pet->second->id);
        return ids;
    };
    auto choose = [&](const char* name) {
        Tap("Pet/Change");
        Run(0.5f);
        Tap(name);
        Run(0.5f);
    };
    choose("\"Umbrella Bat\"");
    // Choosing a second pet has to take the first one out again, or both would be listed.
    choose("\"Sock Puppy\"");
    EXPECT_THAT(pets(), testing::ElementsAre("dog"));
    Tap("NewHero/ReRoll");
    Run(0.5f);
    // Drawing anew replaces the hero's items, and changing the class replaces the hero. The pet is
    // the player's choice and has to be put back each time.
    EXPECT_THAT(pets(), testing::ElementsAre("dog"));
    Tap("NewHero/Class");
    Run(0.5f);
    Tap("\"Thief\"");
    Run(1);
    EXPECT_THAT(pets(), testing::ElementsAre("dog"));
    choose("\"No pet\"");
    EXPECT_TRUE(pets().empty());
}

TEST_F(CityUpgradesTest, ANewTavernKnowsWhatCanBeDoneByNow) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {armory};
        // All this happened before there was a tavern. Its quests have to be worked out from the
        // account, since no event will report it again.
        account.zonesCompleted = {"Ruins_Easy"};
        account.ChallengesCompleted = {1, 2};
        account.Gold = 500;
        account.resources.Add(*ResourcesManager::Instance()->woodDefinition, 50);
    });
    Account().thiefUnlocked = true;
    Open("TownHall");
    Tap("UpgradeRow#1/Open/Build");
    // Stops in the middle of the scene, while the building is rising. The remaining time is waited
    // for below, before the quests are looked at.
    Run(1.5f);
    EXPECT_EQ(Get("Buildings/Tavern/Body/Picture.SpriteRenderer.color"), "[1,1,1,1]")
        << "the town hall hides what rises";
    Run(3.5f);
    EXPECT_THAT(Built(), testing::Contains(tavern));
    // Counted from the two challenges completed before the purchase.
    EXPECT_EQ(Account().QuestsState.GetQuestProgress("Quest_Challenge_5"), 2);
    EXPECT_NO_THROW(Find("\"Not Today\"")); // for thieves
    EXPECT_THROW(Find("\"The Masked Magpie\""), std::exception);
    for (auto& quest : QuestManager::Instance()->activeQuests)
        EXPECT_TRUE(quest->name != "Quest_Patch" && quest->name != "Quest_Arena_Coins") << "nobody gets there yet";
}

TEST_F(CityUpgradesTest, AQuestThatIsFinishedInTheCityPaysAtOnce) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {tavern};
        // One short of the 15 that the quest needs, so a single piece of wood finishes it.
        account.QuestsState.ProgressQuests = {{"Quest_Wood", 14}};
    });
    Open("Tavern");
    Finger finger(1); // scrolls the list to it
    // The finger reports whether it could tap, instead of throwing. Nothing can be collected yet.
    EXPECT_FALSE(finger.Tap("\"Collect\""));
    QuestEvents::Instance()->OnResourcesAdded.Raise(*ResourcesManager::Instance()->woodDefinition, 1);
    Run(1);
    // The tavern has been open all the while, so the row has to change without being opened again.
    EXPECT_TRUE(finger.Tap("\"Collect\""));
    Run(1);
    EXPECT_EQ(Account().Gold, 40);
}

TEST_F(CityUpgradesTest, AQuestPaysOnce) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {tavern};
        // Already finished when the city is entered, so the badge has to be there without any
        // event.
        account.QuestsState.ProgressQuests = {{"Quest_Wood", 15}};
    });
    EXPECT_TRUE(Find("Tavern/Badges/Quests").IsActiveInTree());
    Open("Tavern");
    Find("TavernPanel/List").Get<ScrollView>()->SetVerticalPosition(0); // what is finished comes last
    Run(0.1f);
    Tap("\"Collect\"");
    Run(1);
    EXPECT_EQ(Account().Gold, 40);
    Tap("\"Thank you!\"");
    Gone("GiftPopup");
    // Leaving the tavern for another panel closes it, and closing is what writes its last line to
    // the file read below.
    Open("TownHall");
    std::ifstream sent(data / "analytics.txt");
    std::vector<std::string> visits;
    // Other lines are passed over, so new reports elsewhere don't disturb the order checked here.
    for (std::string line; std::getline(sent, line);)
        if (line.find("Tavern Hall") != line.npos || line.find("Panel Closed") != line.npos) visits.push_back(line);
    using testing::HasSubstr;
    // The Shrine closes without activity, the tavern opens with a quest to claim, and it closes
    // with none left and the claimed quest named in its activity.
    EXPECT_THAT(visits,
                testing::ElementsAre(HasSubstr(R"(Shrine Panel Closed {"Activity Tracking":"No Activity")"),
                                     HasSubstr(R"(Opened {"Has Quest To Claim":"True")"),
                                     HasSubstr(R"("False","Activity Tracking":"{\"ClaimedQuests\":[\"Quest_Wood)")));
    Kill();
    EnterCity();
    EXPECT_EQ(Account().Gold, 40);
    // A claimed quest must not come back after the restart, or it could be paid out again.
    EXPECT_TRUE(std::ranges::none_of(QuestManager::Instance()->activeQuests,
                                     [](auto& quest) { return quest->name == "Quest_Wood"; }));
}

} // namespace
