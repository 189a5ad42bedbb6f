/*
 * Ends runs in different ways and checks what the tally popup shows against what reaches the
 * account. The fixture continues a hero with 37 gold, 4 Wood and 9 Stone; a test then loses
 * through LoseTheRun or calls FinishRun, waits for the popup and usually taps Continue to go home.
 * Tests that loop over cases send new heroes into the same account, so what earlier cases paid or
 * recorded counts in later ones.
 */
#include "core/asset_data_manager.h"
#include "core/game_test.h"
#include "core/resources_manager.h"
#include "engine/date.h"
#include "engine/numbers.h"
#include "modes/daily_run_manager.h"
#include "zones/tower_manager.h"

namespace {

class TallyScreenPopupTest : public GameTest {
protected:
    void SetUp() override {
        ASSERT_LT(StartGame(), 5);
        auto hero = NewHero();
        hero->resources.ResourcesMap() = {{"Wood", 4}, {"Stone", 9}};
        Game().ContinueGame(hero, true);
        Run(3);
        Game().playerState->Gold = 37;
    }

    // Zero HP brings up ResurrectPopup, and its No leads on to the tally. The tally popup is still
    // open on return, so the caller decides how it ends.
    void LoseTheRun() {
        Game().playerState->baseStats.CurrentHP = 0;
        Game().SavePlayerState();
        Wait("ResurrectPopup");
        Run(2.1f);
        Tap("ResurrectPopup/Panel/Content/No");
        Wait("TallyScreenPopup");
        Run(1);
    }

    // Compares exact totals for the fixture's hero, so a second payment would show as too much
    // gold or a second run. It holds for an account that started empty.
    static void ExpectPaidOnce() {
        // 37 / 4 is 9.25, which becomes 10, so 47 gold arrive.
        EXPECT_EQ(Account().Gold, 37 + 10); // a quarter on top, rounded up
        std::map<std::string, float> banked;
        // Entries at zero are left out, because the map is compared as a whole and an extra key
        // would break the equality.
        for (auto& entry : Account().resources.ResourcesMap())
            if (entry.amount > 0) banked[entry.resourceType] = entry.amount;
        EXPECT_EQ(banked, (std::map<std::string, float>{{"Wood", 4 + 1}, {"Stone", 9 + 3}}));
        EXPECT_EQ(Account().totalRuns, 1);
        EXPECT_FALSE(Game().CurrentPlayerState());
    }
};

TEST_F(TallyScreenPopupTest, ShowsWhatALostRunBringsAndLeadsHome) {
    LoseTheRun();
    Wait("\"Back in the Basin\"");
    Wait("\"Warrior\"");
    Wait("\"37\n+10\"");
    Wait("\"4\n+1\"");
    Wait("\"9\n+3\"");
    Tap("TallyScreenPopup/Panel/Bottom/Continue");
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "City");
    ExpectPaidOnce();
}

// Continue is never tapped here. After the restart the account must hold the payment once, neither
// lost nor doubled.
TEST_F(TallyScreenPopupTest, PaysOnceWhenTheGameIsKilledBeforeItIsClosed) {
    LoseTheRun();
    Kill();
    ASSERT_LT(StartGame(), 5);
    Run(1);
    ExpectPaidOnce();
}

TEST_F(TallyScreenPopupTest, CelebratesAWonRun) {
    Game().FinishRun(true);
    Wait("\"Home at last!\"");
    Wait("TallyScreenPopup/Panel/Banner/Won/Hero/WARRIOR");
    Wait("\"New in the town hall: Path to the Patch\"");
    Gone("GreatMomentPopup"); // the land is free
    Tap("TallyScreenPopup/Panel/Bottom/Continue");
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "City");
    ExpectPaidOnce();
}

TEST_F(TallyScreenPopupTest, PaysForTheCursesOfAClimb) {
    auto& tower = *TowerManager::Instance();
    for (bool won : {true, false}) {
        SCOPED_TRACE(won);
        auto hero = NewHero();
        hero->isChampion = true;
        Game().ContinueGame(hero, true);
        Run(3);
        TakeErrors(); // there is no tower for this champion
        auto& curses = Game().playerState->AllModifiers;
        float worth = 0;
        for (size_t i = 0; i < 2; i++) {
            curses.push_back(AssetDataManager::Instance()->AllModifiers[i * 7]);
            float gold = tower.GetModifierGoldReward(*curses.back());
            // A won climb pays the full reward and a lost one half. Each half is rounded before it
            // is added, since rounding the sum could give another total.
            worth += won ? gold : float(Round(gold * 0.5f));
        }
        ASSERT_GT(worth, 0);
        Game().playerState->Gold = 10;
        // The second pass finds the gold of the first in the account, so the payment is measured
        // as a difference. With a worth of 20, coins are 30, the quarter of 7.5 becomes 8 and the
        // account grows by 38.
        float before = Account().Gold, coins = 10 + worth;
        Game().FinishRun(won);
        EXPECT_EQ(Account().Gold, before + coins + std::ceil(coins / 4));
        Wait("TallyScreenPopup");
        Gone("GreatMomentPopup"); // in the hall of fame
        // The lost pass taps Continue after 1.2 seconds, which must bring the final figures at
        // once but leave the popup open; the tap further down closes it.
        Run(won ? 4 : 1.2f);
        if (!won) Tap("TallyScreenPopup/Panel/Bottom/Continue"); // has seen enough
        Run(0.1f);
        Wait('"' + NumberText(coins) + "\n+" + NumberText(std::ceil(coins / 4)) + '"', 0);
        Tap("TallyScreenPopup/Panel/Bottom/Continue");
        Run(3);
    }
}

TEST_F(TallyScreenPopupTest, PaysForTheFirstWinOfADay) {
    DailyRunManager::Instance()->dailySeed = "123";
    auto tokens = [] { return Game().resourcesManager->GetResources("GachaCoin")->GameStateAmount(); };
    struct Case {
        const char* time;
        bool won;
        float gold;
        double bestSeconds;
    };
    // The first win brings 150 gold and one GachaCoin, and later wins add nothing. The best time
    // drops from 1500 to 750 seconds with the faster win, stays after the slower one, and ignores
    // the lost run of 600 seconds.
    for (auto& test :
         {Case{"00:20:00", false, 0, 0}, Case{"00:25:00", true, 150, 1500}, Case{"00:12:30", true, 150, 750},
          Case{"00:30:00", true, 150, 750}, Case{"00:10:00", false, 150, 750}}) {
        SCOPED_TRACE(test.time);
        auto hero = NewHero();
        hero->IsDailyRun = true;
        hero->TotalRunTime = '"' + std::string(test.time) + '"';
        Game().ContinueGame(hero, true);
        Run(3);
        Game().FinishRun(test.won);
        EXPECT_EQ(Account().Gold, test.gold);
        EXPECT_EQ(tokens(), test.gold / 150);
        Wait("TallyScreenPopup");
        Run(1);
        auto* kept = Account().DailyRunState.BestTimeWonDailyRunStatesBySeed.Find("123");
        EXPECT_NEAR(kept ? double(ParseTimeSpan(kept->RunData->TotalRunTime) / 1s) : 0, test.bestSeconds, 5);
        EXPECT_TRUE(!kept || kept->RunData->Inventory.empty()) << "every save writes the heroes of all days";
        Tap("TallyScreenPopup/Panel/Bottom/Continue");
        Run(3);
    }
}

TEST_F(TallyScreenPopupTest, ARoadBySeedThatIsLostPaysOnce) {
    DailyRunManager::Instance()->dailySeed = "today";
    auto wood = [] { return Game().resourcesManager->GetResources("Wood")->GameStateAmount(); };
    // The order of the rows matters, as each builds on what the earlier ones left for the seed. A
    // loss with nothing found leaves the road unused, the next loss pays, another doesn't, a win
    // still pays, and a loss after it doesn't.
    for (auto [kind, seed] : {std::pair{RunKind::Custom, "marmalade"}, {RunKind::Daily, "today"}})
        for (auto [won, found, pays] : {std::tuple{false, 0, false}, // that doesn't count
                                        {false, 4, true},
                                        {false, 4, false},
                                        {true, 4, true},
                                        {false, 4, false}}) {
            SCOPED_TRACE(seed);
            auto hero = NewHero();
            hero->SetKind(kind);
            hero->GameSeed = seed;
            hero->resources.ResourcesMap() = {{"Wood", float(found)}};
            Game().ContinueGame(hero, true);
            Run(3);
            Game().playerState->Gold = float(found);
            float gold = Account().Gold, planks = wood();
            Game().FinishRun(won);
            EXPECT_EQ(Account().Gold > gold, pays);
            EXPECT_EQ(wood() > planks, pays);
            Wait("TallyScreenPopup");
            Run(1);
            // The rewards are hidden when something was found but isn't paid. A hero who found
            // nothing still sees the panel, and no message is expected.
            EXPECT_EQ(Find("Panel/Rewards").IsActive(), pays || !found);
            if (found && !pays) Wait("\"Whoever falls on the same road again brings nothing home.\"");
            Tap("TallyScreenPopup/Panel/Bottom/Continue");
            Run(3);
        }
}

TEST_F(TallyScreenPopupTest, KeepsTheShortestCustomRunOfASeed) {
    struct Case {
        const char* time;
        bool won;
        const char *best, *kept;
        bool record;
    };
    // The first win sets 00:20:00 without a record, as there was no time to beat. 00:12:30 then
    // beats it and is itself shown as the best, while the lost 00:10:00 changes nothing although
    // it is shorter.
    for (auto& test : {Case{"00:08:00", false, nullptr, nullptr, false}, // lost: nothing to beat
                       Case{"00:20:00", true, nullptr, "00:20:00", false},
                       Case{"00:25:00", true, "Best time: 00:20:00", "00:20:00", false},
                       Case{"00:12:30", true, "Best time: 00:12:30", "00:12:30", true},
                       Case{"00:10:00", false, "Best time: 00:12:30", "00:12:30", false}}) {
        SCOPED_TRACE(test.time);
        auto hero = NewHero();
        hero->IsCustomRun = true;
        hero->TotalRunTime = '"' + std::string(test.time) + '"';
        Game().ContinueGame(hero, true);
        Run(3);
        Game().FinishRun(test.won);
        Wait("TallyScreenPopup");
        Run(1);
        if (test.won) Wait("\"Time: " + std::string(test.time) + '"');
        if (test.best) Wait('"' + std::string(test.best) + '"');
        if (test.record) Wait("\"New record!\"");
        else Gone("\"New record!\"");
        auto* kept = Account().CustomRunStates.CompletedRunsStatesBySeed.Find("123");
        ASSERT_EQ(bool(kept), bool(test.kept));
        if (kept) {
            // Compared as parsed times, because the hero's text was set with quotes around it and
            // the expected one has none.
            EXPECT_EQ(ParseTimeSpan(kept->RunData->TotalRunTime), ParseTimeSpan(test.kept));
        }
        Tap("TallyScreenPopup/Panel/Bottom/Continue");
        Run(3);
    }
}

} // namespace
