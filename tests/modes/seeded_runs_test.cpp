// Runs from a seed: of the player's own words, and the one of the day with its ranking.
#include "app/popup_manager.h"
#include "city/city_manager.h"
#include "core/game_test.h"
#include "engine/input.h"
#include "engine/storage/preferences.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "modes/custom_run_manager.h"
#include "modes/daily_run_manager.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_leaderboards.h"
#include "platform/platform.h"
#include "support/real_service.h"

namespace {

class SeededRunsTest : public GameTest {
protected:
    // The calendar's source reads a member of this object, so it must not outlive it.
    ~SeededRunsTest() override { Calendar::SetSource(nullptr); }

    // Far enough for all of this, on a day of our own.
    void EnterCity(const std::function<void(GameState&)>& prepare = nullptr) {
        // now is read at each question, so a test moves the day by adding to it. The qualified
        // call goes to the EnterCity that this one hides, and prepare runs last, so it may
        // overwrite the zones, as the veteran below does.
        Calendar::SetSource([this] { return now; });
        GameTest::EnterCity([&](GameState& account) {
            account.zonesCompleted = {"Patch_Easy"};
            if (prepare) prepare(account);
        });
    }
    void Plant(std::string_view word) {
        Tap("Modes/Seeds");
        Run(1);
        Tap("CustomRunRequestPopup/Panel/Content/Word");
        Type(word);
        Run(0.5f);
        Tap("CustomRunRequestPopup/Panel/Content/Plant");
        Wait("CustomRunPopup");
        Run(1);
    }
    void OpenDailyRun() {
        Tap("Modes/DailyRun");
        Wait("DailyRunPopup");
        Run(1);
    }
    // The time is set before the run ends, so it is the one that the finish records. The quotes
    // are part of the value: 00:42:07 is stored as "00:42:07". Ends in the city.
    void FinishRun(bool won, std::string_view time) {
        Game().playerState->TotalRunTime = '"' + std::string(time) + '"';
        Game().FinishRun(won);
        Wait("TallyScreenPopup");
        Run(1);
        Tap("TallyScreenPopup/Panel/Bottom/Continue");
        Wait("ShrinePanel");
        Run(1);
    }
    void LeaveMap() {
        Game().GoToCity();
        Wait("ShrinePanel");
        Run(1);
    }
    // All that decides how the run goes on, without what is the player's own.
    static std::string Fate() {
        // A copy, so blanking id, time and skin leaves the running game alone. Those may differ
        // between players with the same word; the rest of the record must not.
        auto hero = Record();
        hero.id = hero.TotalRunTime = "";
        hero.playerDeravSkinSelection = {};
        auto fate = ToSaveText(hero);
        // What a card does follows from its id and the stored energies. So the cards are made
        // again with these energies, and the effectiveness in the three colours is added up: 4, 0
        // and 2 append " 6".
        for (auto& item : hero.Inventory) {
            auto card = ItemManager::GetClone(item.id);
            card->ModifyItemByEnergies(hero.currentStats.EnergyDeckStored, true);
            fate += " " + NumberText(card->RedEffectiveness + card->BlueEffectiveness + card->GreenEffectiveness);
        }
        return fate;
    }

    // Ten in the morning leaves 14 hours to midnight, which is what the tests add to reach the
    // next day.
    Date now = ParseDate("12/26/2026 10:00:00");
};

TEST_F(SeededRunsTest, TheSameWordIsTheSameRunForEverybody) {
    std::map<std::string, std::string> fates;
    // Starts from nothing: the game is ended and the preferences are wiped, so that neither the
    // hero nor the progress of the call before can play a part.
    auto play = [&](const char* word, auto prepare) {
        Kill();
        Preferences::DeleteAll();
        EnterCity(prepare);
        Plant(word);
        Tap("CustomRunPopup/Panel/Actions/Setout/Start");
        Wait("MapV2/Hud");
        Run(1);
        return Fate();
    };
    auto veteran = [](GameState& account) {
        account.zonesCompleted = {"Patch_Easy", "Ruins_Easy", "Cellar_Easy", "Kitchen_Hard"};
        account.thiefUnlocked = account.bardUnlocked = account.PaladinUnlocked = true;
        account.TownHallUpgrades.PurchasedUpgrades = {38614, 32964};
        account.ArmoryUpgrades.WarriorExtraHP = 15;
        account.totalRuns = 40;
        account.currentDeravState = NewHero(PlayerClass::THIEF);
    };
    StartGame();
    for (auto* word : {"marmalade", "Marmalade", "plum teapot 7"}) {
        SCOPED_TRACE(word);
        fates[word] = play(word, nullptr);
        EXPECT_EQ(fates[word], play(word, veteran));
        EXPECT_EQ(Account().currentDeravState->Class, "THIEF");
    }
    EXPECT_NE(fates["marmalade"], fates["Marmalade"]);
}

TEST_F(SeededRunsTest, ARunOfOnesOwnGoesOnUntilItEndsOrIsGivenUp) {
    EnterCity([](GameState& account) { account.currentDeravState = NewHero(); });
    auto story = Account().currentDeravState->id;
    Plant("marmalade");
    Gone("CustomRunPopup/Panel/Run/LostBefore");
    Tap("CustomRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    auto hero = Record().id;
    Game().playerState->Gold = 31;
    Game().SavePlayerState();
    Kill();

    EnterCity();
    EXPECT_EQ(Account().currentDeravState->id, story);
    Tap("Modes/Seeds");
    Wait("\"Still growing: marmalade\"");
    Run(1);
    Tap("CustomRunRequestPopup/Panel/Content/Plant"); // its word needn't be typed again
    Wait("CustomRunPopup");
    Run(1);
    Tap("CustomRunPopup/Panel/Actions/Onward/GoOn");
    Wait("MapV2/Hud");
    Run(1);
    EXPECT_EQ(Record().id, hero);
    EXPECT_EQ(Game().playerState->Gold, 31);
    FinishRun(false, "00:20:00");
    EXPECT_EQ(Account().currentDeravState->id, story);

    // Two wins with the word after the loss. In the first round no best time is known yet, in the
    // second it is there; the line about the loss stays in both.
    for (auto* time : {"00:42:07", "00:10:00"}) {
        Plant("marmalade");
        Run(1);
        if (std::string_view(time) == "00:42:07") Gone("CustomRunPopup/Panel/Run/Best"); // so far it was lost
        else Wait("CustomRunPopup/Panel/Run/Best");
        Wait("\"You fell here before. Now only a win pays.\"");
        Tap("CustomRunPopup/Panel/Actions/Setout/Start");
        Wait("MapV2/Hud");
        Run(1);
        FinishRun(true, time);
    }
    Plant("marmalade");
    Wait("\"Best time: 00:10:00\"");
    Tap("CustomRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    LeaveMap();
    Plant("marmalade");
    // The run just left is still open, so the popup offers Onward with GiveUp in place of Setout.
    Tap("CustomRunPopup/Panel/Actions/Onward/GiveUp");
    Run(1);
    Tap("ConfirmDeleteRunGamePopup/Panel/Content/Yes");
    Run(1);
    Wait("CustomRunPopup/Panel/Actions/Setout/Start");
    Kill();
    EnterCity();
    // Given up, the run is gone from the open ones. One word leaves one entry among the completed,
    // though it was lost once and won twice.
    EXPECT_TRUE(Account().CustomRunStates.CustomRunsStatesBySeed.IsEmpty());
    EXPECT_EQ(Account().CustomRunStates.CompletedRunsStatesBySeed.Size(), 1u);
    EXPECT_EQ(Account().currentDeravState->id, story);
}

TEST_F(SeededRunsTest, OneRunEveryDayForWhoeverHasAName) {
    EnterCity();
    Wait("Modes/DailyRun/News");
    OpenDailyRun();
    // Without a name there is no run of the day: going back from the dialog closes the popup
    // behind it too.
    Tap("ChooseYourNamePopup/Panel/Content/Back");
    Gone("DailyRunPopup");

    OpenDailyRun();
    Tap("ChooseYourNamePopup/Panel/Content/Name");
    // The input adds up. "ab#" leaves ab, as the sign isn't taken, and that is too short;
    // "cdefghi" makes it abcdefghi, nine letters and one too many; erasing one leaves abcdefgh,
    // which is valid.
    for (auto [typed, valid] : {std::pair{"ab#", false}, {"cdefghi", false}, {"", true}}) {
        if (*typed) Type(typed);
        else PressKey(Key::Erase);
        Run(0.2f);
        EXPECT_EQ(Get("ChooseYourNamePopup/Panel/Content/Take.Button.interactable"), valid ? "true" : "false");
    }
    // A name that didn't arrive keeps the dialog open with the typed word, so the second Take
    // needs no typing.
    LocalNetwork::offline = true;
    Tap("ChooseYourNamePopup/Panel/Content/Take");
    Wait("\"The name did not arrive. Please try again.\"");
    LocalNetwork::offline = false;
    Tap("ChooseYourNamePopup/Panel/Content/Take");
    Gone("ChooseYourNamePopup");
    EXPECT_EQ(Account().PlayerArenaName, "abcdefgh");

    Wait("\"New road in 14:00:00\"");
    Tap("DailyRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    auto hero = Record().id, seed = Record().GameSeed;
    LeaveMap();
    Tap("DailyRunPopup/Panel/Actions/Onward/GoOn");
    Wait("MapV2/Hud");
    Run(1);
    EXPECT_EQ(Record().id, hero);
    auto& perks = Account().BestiaryGameState.BestiaryPerksGameState.PerksStateByPerkID;
    EXPECT_TRUE(perks[std::to_string(Record().CurrentPerks.back())].IsKnown);
    FinishRun(true, "00:42:07");
    EXPECT_EQ(Account().Gold, 150);
    Wait("\"Best time: 00:42:07\"");
    Wait("DailyRunPopup/Panel/Actions/Setout/Start");

    // At midnight the server still has yesterday's seed for a moment.
    now += 14h;
    Run(2);
    Wait("DailyRunPopup/Panel/Run");
    EXPECT_NE(DailyRunManager::Instance()->dailySeed, seed);
    EXPECT_FALSE(DailyRunManager::Instance()->HasPlayedToday());
    Gone("\"Best time: 00:42:07\"");

    // Without a connection yesterday's run stays until the player comes back with one.
    seed = DailyRunManager::Instance()->dailySeed;
    LocalNetwork::offline = true;
    now += 24h;
    Run(3);
    // No new seed can come, so the old one still serves, and its road can be set out on without a
    // connection.
    EXPECT_EQ(DailyRunManager::Instance()->dailySeed, seed);
    Wait("DailyRunPopup/Panel/Run");
    Tap("DailyRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    LocalNetwork::offline = false;
    FinishRun(true, "00:30:00");
    Tap("DailyRunPopup/Panel/Actions/Setout/Ranking");
    Wait("\"Nobody has made it yet. Be the first!\""); // that was yesterday's road
    // Coming back to the game makes it ask for the day's seed again.
    Application::ChangeFocus(false);
    Application::ChangeFocus(true);
    Run(1);
    EXPECT_NE(DailyRunManager::Instance()->dailySeed, seed);
}

TEST_F(SeededRunsTest, ADaysRoadIsFinishedAlsoAfterItsDay) {
    auto enter = [this] { EnterCity([](GameState& account) { account.PlayerArenaName = "Crumb"; }); };
    enter();
    OpenDailyRun();
    Tap("DailyRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    auto yesterday = Record().GameSeed;
    Game().playerState->Gold = 40;
    Game().SavePlayerState();
    now += 14h; // he stands on the map at midnight
    Run(2);
    ASSERT_NE(DailyRunManager::Instance()->dailySeed, yesterday);
    LeaveMap();
    Wait("\"No longer ranked. Today's road comes next.\"");
    Kill();

    now += 24h;
    enter();
    OpenDailyRun();
    Tap("DailyRunPopup/Panel/Actions/Onward/GoOn");
    Wait("MapV2/Hud");
    Run(1);
    EXPECT_EQ(Record().GameSeed, yesterday);
    EXPECT_EQ(Game().playerState->Gold, 40);
    FinishRun(false, "00:20:00");
    EXPECT_EQ(Account().Gold, 50);
    Gone("\"No longer ranked. Today's road comes next.\"");

    // Or he gives it up, also without a connection.
    Tap("DailyRunPopup/Panel/Actions/Setout/Start"); // today's
    Wait("MapV2/Hud");
    Run(1);
    Kill();
    LocalNetwork::offline = true;
    enter();
    OpenDailyRun();
    Gone("\"No longer ranked. Today's road comes next.\"");
    Tap("DailyRunPopup/Panel/Actions/Onward/GiveUp");
    Run(1);
    Tap("ConfirmDeleteRunGamePopup/Panel/Content/Yes");
    // Giving up leaves no road to offer, and without a connection today's can't be fetched.
    Wait("\"Today's road: not here yet\"");
}

// Older versions let go of a day's road without a word.
TEST_F(SeededRunsTest, OnlyTheLatestOfManyAbandonedRoadsIsOffered) {
    EnterCity([](GameState& account) {
        account.PlayerArenaName = "Crumb";
        // Three open roads, all in the list of played ones; the last added is the latest.
        for (auto* day : {"first", "second", "third"}) {
            auto& run = account.DailyRunState.LatestDailyRunStatesBySeed[day].RunData = NewHero();
            run->SetKind(RunKind::Daily);
            run->GameSeed = day;
            account.DailyRunState.PlayedDailyRunStatesBySeed.push_back(day);
        }
    });
    OpenDailyRun();
    EXPECT_EQ(DailyRunManager::Instance()->RoadToPlay(), "third");
    Tap("DailyRunPopup/Panel/Actions/Onward/GiveUp");
    Run(1);
    Tap("ConfirmDeleteRunGamePopup/Panel/Content/Yes");
    Run(1);
    // With the third given up, today's road follows and not the second.
    Tap("DailyRunPopup/Panel/Actions/Setout/Start");
    Wait("MapV2/Hud");
    Run(1);
    EXPECT_EQ(Record().GameSeed, DailyRunManager::Instance()->dailySeed);
}

TEST_F(SeededRunsTest, TheClockRunsWhateverWindowIsInFront) {
    EnterCity([](GameState& account) { account.PlayerArenaName = "Crumb"; });
    OpenDailyRun();
    Tap("DailyRunPopup/Panel/Actions/Setout/Start");
    Run(0.2f); // the map is still on its way
    // The focus is lost and found again while the map loads, which must not keep the clock from
    // starting.
    Application::ChangeFocus(false);
    Application::ChangeFocus(true);
    Wait("MapV2/Hud");
    Run(60);
    Game().SavePlayerState();
    EXPECT_GE(ParseTimeSpan(Record().TotalRunTime), 60s);

    auto played = ParseTimeSpan(Record().TotalRunTime);
    Game().GoToCity();
    Run(0.2f); // the map still stands
    // The same while the map is being left: here the clock must not start again.
    Application::ChangeFocus(false);
    Application::ChangeFocus(true);
    Wait("ShrinePanel");
    Run(60);
    Tap("DailyRunPopup/Panel/Actions/Onward/GoOn");
    Wait("MapV2/Hud");
    Run(1);
    Game().SavePlayerState();
    // A minute passed in the city. Had the clock run on there, at least 60 s would be added; 30 s
    // leave room for the ways to and from the map.
    EXPECT_LT(ParseTimeSpan(Record().TotalRunTime), played + 30s);
}

TEST_F(SeededRunsTest, AnotherNameCostsGold) {
    EnterCity([](GameState& account) {
        account.PlayerArenaName = "Crumb";
        // One less than the price: 10000 is enough and leaves 0 at the end.
        account.Gold = 9999;
    });
    auto offer = [this](std::string_view name = "Muffin") {
        PopupManager::Instance()->OpenPopup("ChooseYourNamePopup");
        Run(1);
        Tap("ChooseYourNamePopup/Panel/Content/Name");
        Type(name);
        Run(0.5f);
    };
    offer();
    EXPECT_EQ(Get("ChooseYourNamePopup/Panel/Content/Take.Button.interactable"), "false");
    Tap("ChooseYourNamePopup/Panel/Content/Back");
    Gone("ChooseYourNamePopup");
    Account().Gold = 10000;
    // Blanks, zero width spaces, and one letter among blanks, a word joiner and a Hangul filler:
    // none has enough that can be seen.
    for (auto* unseen : {"   ", "\u200b\u200b\u200b", " a\u2060\u3164 "}) {
        offer(unseen);
        EXPECT_EQ(Get("ChooseYourNamePopup/Panel/Content/Take.Button.interactable"), "false") << unseen;
        Tap("ChooseYourNamePopup/Panel/Content/Back");
        Gone("ChooseYourNamePopup");
    }

    // The request takes 0.5 s and the dialog is closed after 0.3 s. The name stays Crumb, and
    // since the 10000 still pay for the next try, nothing was taken for this one.
    LocalNetwork::delay = 0.5f; // the answer comes while the dialog closes
    offer();
    Tap("ChooseYourNamePopup/Panel/Content/Take");
    Run(0.3f);
    Tap("ChooseYourNamePopup/Panel/Content/Back");
    Gone("ChooseYourNamePopup");
    EXPECT_EQ(Account().PlayerArenaName, "Crumb");

    offer(" Muffin ");
    Tap("ChooseYourNamePopup/Panel/Content/Take");
    Gone("ChooseYourNamePopup");
    EXPECT_EQ(Account().PlayerArenaName, "Muffin");
    EXPECT_EQ(Account().Gold, 0);
}

TEST_F(SeededRunsTest, TheRankingShowsTheFirstAndWhereOneStands) {
    EnterCity([](GameState& account) { account.PlayerArenaName = "Crumb"; });
    OpenDailyRun();
    auto open = [this](const char* until) {
        Tap("DailyRunPopup/Panel/Actions/Setout/Ranking");
        Wait(until);
        Run(2);
    };
    auto close = [this] {
        Tap("DailyRunLeaderboardPopup/Panel/Close");
        Gone("DailyRunLeaderboardPopup");
    };
    LocalNetwork::offline = true;
    open("\"The list got wet on its way. Please try again later.\"");
    close();
    LocalNetwork::offline = false;
    open("\"Nobody has made it yet. Be the first!\"");
    EXPECT_FALSE(Find("Places/Prizes").IsActiveInTree()) << "only a server would pay them";
    close();

    // Prizes are shown when the service passes for a real one; the plain local board above shows
    // none.
    Platform::Get().leaderboards = std::make_unique<PassesForReal<LocalLeaderboards>>();
    auto* board = DailyRunManager::DAILY_RUN_LEADERBOARD_ID;
    // Times are in milliseconds: 3,725,000 are 1 h, 2 min and 5 s, shown as 01:02:05, and each
    // further player is a second slower.
    for (int i = 0; i < 30; i++)
        LocalLeaderboards::Add(board, LocalAccounts::AddPlayer("Plop" + std::to_string(i)), 3'725'000 + i * 1000);
    // The time of another seed must not count. With its 1 h the player would be first; with 2 h he
    // comes after all 30, at place 31.
    DailyRunManager::Instance()->RegisterDailyTimer("of yesterday", 1h);
    DailyRunManager::Instance()->RegisterDailyTimer(DailyRunManager::Instance()->dailySeed, 2h);
    Run(1);
    open("\"Plop0\"");
    Wait("\"01:02:05\"");
    EXPECT_TRUE(Find("Places/Prizes").IsActiveInTree());
    EXPECT_EQ(Find("Places/Podium").ChildCount(), 3);
    // Three on the podium and 25 in the list are 28 places, so the player at 31 gets a row of his
    // own.
    EXPECT_EQ(Find("Players/Viewport/Content").ChildCount(), 25);
    EXPECT_EQ(Get("Content/Own/Place.Label.text"), "\"31\"");
    close();

    // A better time replaces the 2 h and puts the player before Plop0, so the row of his own is no
    // longer needed.
    DailyRunManager::Instance()->RegisterDailyTimer(DailyRunManager::Instance()->dailySeed, 20min);
    Run(1);
    // The answer comes when nobody waits for it any more.
    LocalNetwork::delay = 2;
    Tap("DailyRunPopup/Panel/Actions/Setout/Ranking");
    Wait("\"Counting...\"");
    Run(1);
    // Closed while the answer is still on its way; it comes during the next 3 s, and the list must
    // open as usual afterwards.
    close();
    Run(3);
    LocalNetwork::delay = 0;
    open("\"Plop0\"");
    EXPECT_EQ(Get("Content/DailyRunLeaderboardItem#1/Place.Label.text"), "\"1\"");
    EXPECT_FALSE(Find("Content/Own").IsActive());
}

TEST_F(SeededRunsTest, WithoutAServerThereIsNoRunOfTheDay) {
    // Just the request for the seed fails, and this is set before the city is entered, so no
    // earlier seed can serve.
    LocalNetwork::faults[Request::DailySeed] = {.failure = ServiceFailure::NoConnection};
    EnterCity();
    Tap("Modes/DailyRun");
    Wait("\"Today's road: not here yet\"");
    Run(1);
    Tap("DailyRunStatusPopup/Panel/Close");
    Run(1);
    Plant("marmalade");
}

} // namespace
