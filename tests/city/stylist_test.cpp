// The wardrobe, as a player uses it.
#include "city/city_manager.h"
#include "city/shrine.h"
#include "core/game_test.h"
#include "core/resources_manager.h"

namespace {

class StylistTest : public GameTest {
protected:
    static constexpr const char *hat = "headgear_acorn", *helmet = "warrior_helmet_00";

    void OpenWardrobe() {
        Tap("NewHero/DressUp");
        Wait("StylistPanel");
        Run(1);
    }
    // What the account remembers for the Warrior. It is kept apart from what the hero on show
    // wears, which HatOfHero reads; the tests need both to agree.
    static const PlayerDeravSkinSelection& Look() {
        return *Account().CosmeticsState.ShrineCosmeticsByClassTypeMap.Find("WARRIOR");
    }
    static const std::string& HatOfHero() {
        return CityManager::Instance()->Shrine().CurrentHero()->playerDeravSkinSelection.headgearID;
    }
    static float Tokens() { return ResourcesManager::Instance()->gachaCoinDefinition->GameStateAmount(); }
};

TEST_F(StylistTest, DressesTheHeroForGood) {
    // Indexing alone creates the entry, and having an entry is what makes the hat owned.
    EnterCity([](GameState& account) { account.unlockedSkinDictonary[hat]; });
    EXPECT_TRUE(Find("DressUp/News").IsActiveInTree());
    OpenWardrobe();
    EXPECT_TRUE(Find("StylistTab#1/Chosen/News").IsActiveInTree());
    Tap("headgear_petal"); // its neighbour, which nobody has won yet
    Wait("\"Petal Hat: it comes out of the gumball machine.\"");
    // A tap on something locked explains where it comes from and must leave the choice untouched.
    EXPECT_EQ(Look().headgearID, helmet);
    Tap(hat); // the list has opened at it
    EXPECT_EQ(Look().headgearID, hat);
    EXPECT_FALSE(Find("StylistTab#1/Chosen/News").IsActiveInTree());
    // A second tap on what is already worn must not take it off, as the hero's hat shows after
    // closing.
    Tap(hat);
    Tap("Safe/Close");
    Wait("ShrinePanel");
    Run(1);
    EXPECT_EQ(HatOfHero(), hat);
    EXPECT_FALSE(Find("DressUp/News").IsActiveInTree());

    Kill();
    EnterCity();
    EXPECT_EQ(HatOfHero(), hat);
    EXPECT_EQ(Look().headgearID, hat);
}

TEST_F(StylistTest, SellsAColourOnce) {
    EnterCity([](GameState& account) {
        // Enough for one colour but not for two: a colour costs 100 gold and one token, which
        // leaves 90 gold and 2 tokens.
        account.Gold = 190;
        account.resources.Add(*ResourcesManager::Instance()->gachaCoinDefinition, 3);
    });
    OpenWardrobe();
    Tap("warrior_helmet_00/Styles/StyleSelector#2");
    Wait("StylesPurchasePopup");
    Run(1);
    // Selectors are counted from 1 and styles from 0, so StyleSelector#2 stands for style 1.
    // Before it is paid, the choice remains at 0.
    EXPECT_EQ(Look().headgearStyle, 0) << "only looked at";
    Tap("Content/Buttons/Buy");
    EXPECT_EQ(Look().headgearStyle, 1);
    EXPECT_EQ(Account().Gold, 90);
    EXPECT_EQ(Tokens(), 2);
    EXPECT_FALSE(Find("Content/Buttons/Buy").IsActiveInTree());

    // The purchase has to be saved when it is made and not when the dialog closes.
    Kill(); // with the dialog open
    EnterCity();
    EXPECT_EQ(Account().Gold, 90);
    EXPECT_EQ(Tokens(), 2);
    OpenWardrobe();
    Tap("warrior_helmet_00/Styles/StyleSelector#1"); // as it was made
    EXPECT_EQ(Look().headgearStyle, 0);
    // Owned by now, so it is put on at once; the gold at the end is still 90.
    Tap("warrior_helmet_00/Styles/StyleSelector#2");
    EXPECT_EQ(Look().headgearStyle, 1);
    Tap("warrior_helmet_00/Styles/StyleSelector#3");
    Wait("StylesPurchasePopup");
    Run(1);
    Tap("Content/Buttons/Buy"); // too dear by now
    EXPECT_EQ(Account().Gold, 90);
}

TEST_F(StylistTest, BearsTheClumsiestPlayer) {
    for (int number : {1, 2, 3}) {
        EnterCity([](GameState& account) {
            account.currentDeravState = nullptr; // the last one may have set out on a run
            account.Gold = 5000;
            // A few owned pieces of different kinds, so that there is something to put on as well
            // as to buy.
            for (auto* id : {hat, "headgear_candle", "color_gold", "body_03"}) account.unlockedSkinDictonary[id];
        });
        OpenWardrobe();
        PlayRestlessly(number, 30);
    }
}

} // namespace
