// The panel of the Soup Bowl with a finger: into a ranked run, whatever the league's services do.
#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "arena/arena_shop_main_ui.h"
#include "core/game_test.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "services/service_settings.h"

namespace {

// Taps through the arena's panel in the city, from the start of a run to the end of a week, with
// services that answer, fail or stay silent. EnterArena starts the game with an account fit for
// the arena and opens the panel. Kill ends the game without further ado, and a second EnterArena
// then shows what was kept. Whether a run has begun is told by the shop being there.
class ArenaPanelTest : public GameTest {
protected:
    // The test's own changes come after the defaults, so they can also undo them, such as clearing
    // the name.
    void EnterArena(const std::function<void(GameState&)>& prepare = [](GameState&) {}) {
        EnterCity([&](GameState& account) {
            account.TownHallUpgrades.PurchasedUpgrades = {34868};
            account.PlayerArenaName = "Crumb";
            prepare(account);
        });
        Tap("Bar/Arena");
        Run(1);
    }
    static bool IsShopping() { return ArenaShopMainUI::Instance(); }
    bool CanUse(const char* button) { return Find(button).Get<Button>()->IsInteractable(); }
};

TEST_F(ArenaPanelTest, StartsARankedRunOnceSomebodyAnswers) {
    EnterArena();
    for (auto failure : {ServiceFailure::NoConnection, ServiceFailure::Refused}) {
        // The failure comes only after a second. At half a second the request is still open and
        // the other buttons are locked, and two seconds later they must be free again.
        LocalNetwork::faults[Request::AddScore] = {.delay = 1, .failure = failure};
        Tap("Start/Ranked");
        Run(0.5f);
        EXPECT_FALSE(CanUse("Start/Practice"));
        Run(2);
        EXPECT_TRUE(CanUse("Start/Practice"));
        EXPECT_TRUE(CanUse("Safe/Settings"));
    }
    // Of the two failures only the refusal is reported as an error.
    EXPECT_EQ(TakeErrors().size(), 1u) << "having no connection is none";
    EXPECT_FALSE(ArenaManager::HasStateData());
    LocalNetwork::Repair();
    // The second tap falls into the running request and must not disturb the start.
    Tap("Start/Ranked");
    Tap("Start/Ranked");
    Run(4);
    ASSERT_TRUE(IsShopping());
    EXPECT_TRUE(ArenaManager::ArenaState().isRanked);
    Kill();

    // The run was kept although the game was killed, so the panel offers to go on with it.
    EnterArena();
    EXPECT_TRUE(Find("Run/GoOn").IsActiveInTree());
    Tap("Run/GiveUp");
    Tap("ConfirmNewArenaRunPopup/Panel/Content/Yes");
    Run(1);
    Tap("ArenaEndPopup/Panel/Bottom/Continue");
    Run(2);
    EXPECT_FALSE(ArenaManager::HasStateData());
    EXPECT_TRUE(CanUse("Start/Ranked"));
    // A run given up before its first round costs no points.
    EXPECT_EQ(Account().currentElo, 10);
}

TEST_F(ArenaPanelTest, SendsInWhoWasChosenLast) {
    EnterArena([](GameState& account) { account.bardUnlocked = true; });
    Tap("ArenaPanel/Class");
    Run(1);
    Tap("\"Bard\"");
    Run(1);
    // The choice of class has to outlast this, as the next start doesn't choose again.
    Kill();
    EnterArena();
    Tap("Start/Ranked");
    Run(4);
    EXPECT_EQ(Hero().playerClass, "BARD");
    Kill();

    EnterArena([](GameState& account) { // another one
        // The chosen class is locked now, and the old run is removed so that a new one can be
        // started. The hero falls back to the warrior.
        account.bardUnlocked = false;
        account.arenaState = {};
    });
    Tap("Start/Practice");
    Run(4);
    EXPECT_EQ(Hero().playerClass, "WARRIOR");
}

// Its run goes with it, wherever the player is.
TEST_F(ArenaPanelTest, ShowsTheEndOfAWeekAtOnce) {
    // The week ends once while the player is in the shop and once in the middle of a battle.
    for (bool fights : {false, true}) {
        EnterArena([](GameState& account) { account.currentArenaWinRateState["BARD"] = {1, 6, 4}; });
        Tap("Start/Ranked");
        Run(4);
        ASSERT_TRUE(IsShopping());
        if (fights) {
            Tap("Ways/Fight");
            Run(1);
            Tap("ConfirmFightWithoutCardsPopup/Panel/Content/Yes");
            Run(5);
        }
        // Five wins are what the popup later pays with 100 gold.
        ArenaManager::ArenaState().enemyResults.assign(5, {10, true});
        ArenaManager::ResetArenaElo();
        Wait("ArenaLeaderboardRewardPopup", 900);
        Run(1);
        Wait("\"Your unfinished run: +100 gold\"");
        Tap("ArenaLeaderboardRewardPopup/Panel/Continue");
        Run(1);
        EXPECT_TRUE(Find("Start/Ranked").IsActiveInTree());
        Kill();
    }
}

TEST_F(ArenaPanelTest, AWeekThatEndsInTheCityFillsThePurse) {
    EnterArena([](GameState& account) { account.Gold = 30; });
    Tap("Start/Ranked");
    Run(4);
    // Starting again leaves the run unfinished and the player in the city, not in the shop.
    Kill();
    EnterArena();
    ArenaManager::ArenaState().enemyResults.assign(5, {10, true});
    ArenaManager::ResetArenaElo();
    Run(1);
    // 30 gold from the start and 100 for the five wins. The label must show it without the panel
    // being opened anew.
    EXPECT_EQ(Get("Purse/Gold/Counter/Text.Label.text"), "\"130\"");
}

TEST_F(ArenaPanelTest, ALeagueOfTheFutureEndsWithoutHoldingUpTheNextMatch) {
    // The league's version is a date written so that comparing text compares time. The account
    // holds one far ahead, together with results that are still to be shown.
    EnterArena([](GameState& account) {
        account.currentLeaderboardVersion = "2999-01-07";
        account.currentArenaWinRateState["BARD"] = {1, 6, 4};
    });
    Tap("Start/Ranked");
    Run(4);
    ASSERT_TRUE(IsShopping());
    // The start has replaced the league of the future by a current one instead of waiting for it
    // to end.
    EXPECT_LT(Account().currentLeaderboardVersion, "2999");
    Kill();
    EnterArena();
    // The old league's results were not lost by this. They are shown on the next visit.
    Wait("ArenaLeaderboardRewardPopup");
}

TEST_F(ArenaPanelTest, ReportsNamesWhereSomebodyReadsIt) {
    EnterArena();
    // A ranked start enters the player into the league, whose table is opened below.
    Tap("Start/Ranked"); // into the league
    Run(4);
    Kill();
    // Without an address there is no button for reports. The second one leads to a port where no
    // service is expected to listen, so the button is there but the report fails.
    for (std::string address : {"", "http://127.0.0.1:1/"}) {
        EnterArena();
        const_cast<ServiceSettings&>(ServiceSettings::Get()).reportAddress = address;
        Tap("ArenaPanel/League");
        Run(1);
        EXPECT_EQ(Find("LeagueRow#2/Report").IsActiveInTree(), !address.empty());
        // Leaves the game running with the table open for the report below. Only the first pass is
        // killed.
        if (!address.empty()) break;
        Kill();
    }
    Tap("LeagueRow#2/Report");
    Run(0.5f);
    Tap("ArenaReportPopup/Panel/Content/Send");
    Gone("ArenaReportPopup", 8);
    EXPECT_TRUE(Find("LeagueRow#2/Report").IsActiveInTree()) << "nobody has answered";
}

TEST_F(ArenaPanelTest, AsksForANameFirst) {
    EnterArena([](GameState& account) { account.PlayerArenaName.clear(); });
    Tap("Start/Ranked");
    Run(1);
    // Going back without a name must not start the run.
    Tap("ChooseYourNamePopup/Panel/Content/Back");
    Run(1);
    EXPECT_FALSE(IsShopping());
    Tap("Start/Ranked");
    Run(1);
    // The field has to be tapped first, so that the typing goes into it.
    Tap("ChooseYourNamePopup/Panel/Content/Name");
    Type("Olive");
    Tap("ChooseYourNamePopup/Panel/Content/Take");
    Run(5);
    EXPECT_TRUE(IsShopping());
}

TEST_F(ArenaPanelTest, ShowsANewBowlOnceAndWhatAWeekHasEarned) {
    // With 120 points the account stands in a higher bowl than it has been shown, so the popup
    // comes up on entering.
    EnterArena([](GameState& account) { account.currentElo = 120; });
    EXPECT_TRUE(Find("ArenaTierUpgradePopup").IsActiveInTree());
    PressKey(Key::Back); // not before it has all been seen
    Run(6);
    PressKey(Key::Back);
    Run(1);
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
    EXPECT_TRUE(Account().unlockedSkinDictonary.Contains("headgear_teacup"));

    // Results and points of a finished week, as they wait in the account until the panel shows
    // them.
    Account().PendingWinRateStates["BARD"] = {1, 6, 4};
    Account().pendingElo = 120;
    // Going to the shrine and back opens the panel anew. The first visit shows the week's results,
    // the second must not repeat them.
    for (bool first : {true, false}) {
        Tap("Bar/Shrine");
        Run(1);
        Tap("Bar/Arena");
        Run(1);
        EXPECT_EQ(PopupManager::Instance()->ArePopupsOpen(), first);
        PressKey(Key::Back);
        Run(1);
    }
}

} // namespace
