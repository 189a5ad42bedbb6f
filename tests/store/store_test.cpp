// The stall and its gumball machine, as they are used, and killed.

#include <fstream>

#include "app/hint.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "core/game_test.h"
#include "core/resource_definition.h"
#include "core/resources_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/scenes.h"
#include "store/gacha_ui.h"

// Kill and a second Open play a game that was cut off and started again, so whatever is still
// there afterwards must have been saved before the kill.
class StoreTest : public GameTest {
protected:
    // The source is global and would otherwise give the next test this one's date.
    ~StoreTest() override { Calendar::SetSource(nullptr); }

    void Open(std::string_view date, int tokens = 0) {
        // Set before the city is entered, so that the store already loads under this date. The
        // time stands still until the source is replaced.
        Calendar::SetSource([now = ParseDate(date)] { return now; });
        EnterCity([&](GameState& account) {
            // Tokens replace everything in the resource map. With 0 the account stays as it was
            // saved, which is what the tests need after a kill.
            if (tokens) account.resources.ResourcesMap() = {{"GachaCoin", float(tokens)}};
        });
        Tap("Bar/Store");
        Run(1);
    }
    void TakeGift() {
        Run(0.5f);
        Tap("\"Thank you!\"");
        Gone("GiftPopup");
        Run(0.2f);
    }
    // Dragging the hand onto the ribbon's title pulls the lever. The prize has to be tapped before
    // the back key closes the gift.
    void PullLever() {
        Drag("LeverHint/Hand", "LeverHint/Ribbon/Title");
        Wait("GiftPopup");
        Run(0.5f);
        Tap("GiftPopup/Prize");
        Run(2);
        PressKey(Key::Back);
        Gone("GiftPopup");
        Run(0.5f);
    }

    static float Tokens() { return ResourcesManager::Instance()->gachaCoinDefinition->GameStateAmount(); }
    static int SkinsOwned() { return int(Account().unlockedSkinDictonary.Size()); }
};

TEST_F(StoreTest, GivesATokenADay) {
    Open("05/04/2027 10:00:00");
    Tap("Token/Claim");
    Kill(); // before anything of it is seen
    // The first token came at 10:00:00. One second short of 24 hours there is still 1, on the full
    // 24 hours there are 2.
    for (auto [date, tokens] : {std::pair{"05/05/2027 09:59:59", 1}, {"05/05/2027 10:00:00", 2}}) {
        Open(date);
        Tap("Token/Claim");
        Run(0.1f);
        EXPECT_EQ(Tokens(), tokens) << date;
        Kill();
    }
}

TEST_F(StoreTest, AClockThatWasAheadHoldsTheTokenBackForADay) {
    // The claim of 2028 lies ahead of the next date, so nothing is given there, but the wait
    // starts over from 10:00. After 23 hours there is still 1 token, after 24 there are 2.
    for (auto [date, tokens] : {std::pair{"05/04/2028 10:00:00", 1},
                                {"05/04/2027 10:00:00", 1},
                                {"05/05/2027 09:00:00", 1},
                                {"05/05/2027 10:00:00", 2}}) {
        Open(date);
        Tap("Token/Claim");
        Run(0.1f);
        EXPECT_EQ(Tokens(), tokens) << date;
        Kill();
    }
}

TEST_F(StoreTest, ShowsThreeVideosADay) {
    Open("05/04/2027 10:00:00");
    // The rewards go 2 tokens, 500 gold, 2 tokens. They are compared before the gift is taken, as
    // they must be booked with the tap.
    for (auto [tokens, gold] : {std::pair{2, 0}, {2, 500}, {4, 500}}) {
        Tap("Video/Claim");
        EXPECT_EQ(std::pair(Tokens(), Account().Gold), std::pair(float(tokens), float(gold)));
        TakeGift();
    }
    // The fourth video of the day brings nothing.
    Tap("Video/Claim");
    Run(0.1f);
    EXPECT_EQ(Tokens(), 4);
    Kill();
    Open("05/05/2027 10:00:00");
    Tap("Video/Claim");
    EXPECT_EQ(Tokens(), 6);
    TakeGift();
    // The store stays open while the day turns. The second video of the same day would have
    // brought gold and left 6 tokens; 8 shows that the count began anew.
    Calendar::SetSource([] { return ParseDate("05/06/2027 10:00:00"); }); // before the player's eyes
    Run(0.1f);
    Tap("Video/Claim");
    EXPECT_EQ(Tokens(), 8);
}

TEST_F(StoreTest, ARollIsPaidAndWonAtOnce) {
    Open("05/04/2027 10:00:00", 7);
    int skins = SkinsOwned();
    Tap("Counter/Gumballs/Go");
    Run(1);
    PressKey(Key::Back); // to the stall, not into the settings
    Run(1);
    Tap("Counter/Gumballs/Go");
    Run(1);
    // A roll costs 3 tokens, and the second tap must not pay again: 7 - 3 = 4, with one skin more.
    for (int taps = 0; taps < 2; taps++) Tap("Roll/Button");
    Kill(); // before the lever was pulled
    Open("05/04/2027 10:00:00");
    EXPECT_EQ(Tokens(), 4);
    EXPECT_EQ(SkinsOwned(), skins + 1);

    Tap("Counter/Gumballs/Go");
    Run(1);
    Tap("Roll/Button");
    Run(1);
    PullLever();
    EXPECT_EQ(SkinsOwned(), skins + 2);
    // The second roll has left 4 - 3 = 1 token.
    Tap("Roll/Button"); // too dear: back to where tokens are free
    Run(1);
    EXPECT_TRUE(Hint::CurrentlyAbout()) << "it says why";
    EXPECT_EQ(SkinsOwned(), skins + 2);
    Tap("Token/Claim");
    TakeGift();
    Tap("Bar/TownHall");
    Run(0.5f);

    // Leaving for the town hall closes the store and writes its event. Of several such lines the
    // last one belongs to this visit, and its steps must stand in the order in which they were
    // taken.
    std::ifstream sent(data / "analytics.txt");
    std::string last;
    for (std::string line; std::getline(sent, line);)
        if (line.find("Store Panel Closed") != line.npos) last = line;
    EXPECT_THAT(last,
                testing::ContainsRegex(R"(Opened Shop.*Opened Gacha.*Rolled for a gacha item: .*Claimed Free Coin)"));
    EXPECT_THAT(last, testing::HasSubstr(R"("Current Gold":"0")"));
}

TEST_F(StoreTest, TheMachineHoldsWhatThePlayerLacks) {
    Open("05/04/2027 10:00:00", 3);
    auto& machine = *Scenes::FindFirst<GachaUI>(true);
    std::map<Rarity, int> drawn;
    while (auto* skin = machine.GetNewItemToUnlock()) {
        EXPECT_TRUE(!skin->premiumSkin && !skin->unlockedByDefault && !skin->IsOwned()) << skin->itemID;
        EXPECT_TRUE(skin->playerClass == PlayerClass::NONE || skin->playerClass == PlayerClass::WARRIOR)
            << skin->itemID;
        // Indexing alone enters the skin as owned. Without it the machine would never run dry and
        // the loop would not end.
        Account().unlockedSkinDictonary[skin->itemID];
        drawn[skin->rarity]++;
    }
    // Skins of five different rarities came out on the way.
    EXPECT_EQ(drawn.size(), 5);
    Account().thiefUnlocked = true;
    // The machine was empty a moment ago; the thief's skins fill it again.
    EXPECT_TRUE(machine.GetNewItemToUnlock());
}

TEST_F(StoreTest, BearsTheClumsiestPlayer) {
    // Nothing is compared here: the test holds if the game gets through all the tapping.
    for (int number : {1, 2}) {
        Open("05/04/2027 10:00:00", 30);
        PlayRestlessly(number, 30);
        Kill();
        SaveManager::DeleteAllData(); // it may have set out on a run
    }
}
