// The panel of the Long Clock in the city, and the way from there into a climb.
#include "city/activity_trackers.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "engine/input.h"
#include "engine/script/names.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"

namespace {

class EndlessTowerTest : public GameTest, public Referable {
protected:
    static HeroRecord NewChampion(PlayerClass heroClass) {
        auto hero = NewHero(heroClass);
        hero->isChampion = true;
        hero->playerTileIndex = -1;
        return hero;
    }
    // A climb that has begun, with a map seed, floor 1 and node 0 visited; a state with just a
    // champion is one who hasn't set out. The tests that use it add the champion's zone and map.
    static TowerState ClimbOf(PlayerClass heroClass) {
        return {.VisitedNodes = {0},
                .Champion = NewChampion(heroClass),
                .Initialized = true,
                .MapSeed = 7,
                .CurrentFloor = 1,
                .TowerDifficultyLevel = 1};
    }
    // The tower is unlocked before prepare runs, so a test may change that too. The listeners are
    // in place before the panel opens and thus hear it close and a run begin.
    void Open(const std::function<void(GameState&)>& prepare) {
        EnterCity([&](GameState& account) {
            account.TownHallUpgrades.isEndlessTowerUnlocked = true;
            prepare(account);
        });
        auto& bus = Game().persistentEventSystem;
        bus.AddEventListener(this, &EndlessTowerTest::OnPanelClosed);
        bus.AddEventListener(this, &EndlessTowerTest::OnRunStarted);
        Tap("Bar/EndlessTower");
        Run(1);
    }
    std::string Number() { return Find("EndlessTowerPanel/Safe/Number/Text").Get<Label>()->text; }

    void OnPanelClosed(const OnEndlessTowerPanelClosedEvent& event) {
        visit = ToSaveText(event.EndlessTowerActivityTracker->ActivityLog);
    }
    void OnRunStarted(const OnRunStartedEvent& run) {
        // "Tower Tower_Easy new 0" is a new run on map level 0; a resumed one lacks the word new.
        started = run.RunType + " " + run.Zone + (run.IsNewRun ? " new " : " ") + std::to_string(run.MapLevelIndex);
    }
    std::string visit, started;
};

TEST_F(EndlessTowerTest, ShowsAllChampionsInTurn) {
    Open([](GameState& account) {
        for (auto heroClass : {PlayerClass::BARD, PlayerClass::THIEF, PlayerClass::WARRIOR})
            account.AllTowerStates.push_back({.Champion = NewChampion(heroClass)});
    });
    EXPECT_EQ(Number(), "1/3");
    // The choice goes round: from 1 back to 3, then on over 1 to 2.
    Tap("Some/Previous");
    EXPECT_EQ(Number(), "3/3");
    Tap("Some/Next");
    Tap("Some/Next");
    EXPECT_EQ(Number(), "2/3");
    EXPECT_TRUE(Find("Champion/Items/Cards").IsActiveInTree());

    // left is how many remain after the deletion. With 2 left the number shows; with 1 or 0 there
    // is nothing to turn through and it is hidden.
    for (int left = 2; left >= 0; left--) {
        Tap("Some/Delete");
        Run(1);
        Tap("ConfirmDeleteChampionPopup/Panel/Content/Yes");
        Run(1);
        ASSERT_EQ(Account().AllTowerStates.size(), size_t(left));
        EXPECT_EQ(Find("EndlessTowerPanel/Safe/Number").IsActive(), left > 1);
    }
    EXPECT_TRUE(Find("EndlessTowerPanel/Tower/None").IsActiveInTree());
    // Going to another panel closes this one, and that sends the event which fills visit. The log
    // holds the requests in the order of the taps: one back, two on, three deletions.
    Tap("Bar/Shrine");
    Run(1);
    EXPECT_EQ(visit, R"(["Preview Prev Champion Request","Preview Next Champion Request",)"
                     R"("Preview Next Champion Request","Delete Champion Request","Delete Champion Request",)"
                     R"("Delete Champion Request"])");
    Kill();
    // No preparation this time, so the account is what was saved.
    EnterCity();
    EXPECT_TRUE(Account().AllTowerStates.empty());
}

TEST_F(EndlessTowerTest, LetsNobodyClimbWhoIsLeaving) {
    // Three moments after the deletion is confirmed, in each of which a touch must not start a
    // climb.
    for (float wait : {0.05f, 0.1f, 0.2f}) {
        SCOPED_TRACE(wait);
        // Assigned rather than added, so a round doesn't depend on what the one before saved.
        Open([](GameState& account) { account.AllTowerStates = {{.Champion = NewChampion(PlayerClass::BARD)}}; });
        Tap("Some/Delete");
        Run(1);
        Tap("ConfirmDeleteChampionPopup/Panel/Content/Yes");
        Run(wait);
        // The button is pressed by its place on the screen and let go 0.03 s later, so that the
        // touch falls within the champion's departure.
        Input::Press(0, Find("Some/Climb").GetRect()->WorldBounds().Center());
        Run(0.03f);
        Input::Release(0);
        Run(1);
        EXPECT_TRUE(Find("EndlessTowerPanel/Tower/None").IsActiveInTree());
        // The button must still answer, though the touch came to nothing.
        EXPECT_TRUE(Find("Some/Climb").Get<Button>()->IsInteractable());
        Kill();
    }
}

TEST_F(EndlessTowerTest, LetsAChampionChooseTheTimeOfDayAndComeBack) {
    Open([](GameState& account) { account.AllTowerStates = {{.Champion = NewChampion(PlayerClass::BARD)}}; });
    Tap("Some/Climb");
    Run(4);
    ASSERT_EQ(Scenes::Active().name, "Overworld");
    Tap("Back");
    Run(4);
    ASSERT_TRUE(Find("EndlessTowerPanel").IsActiveInTree());
    // Going back from the overworld must not leave a run behind.
    EXPECT_FALSE(Account().currentDeravState);
    Tap("Some/Climb");
    Run(4);
    Tap("Start");
    Run(4);
    EXPECT_EQ(Scenes::Active().name, "MapV2");
    EXPECT_EQ(started, "Tower Tower_Easy new 0");
}

TEST_F(EndlessTowerTest, GoesOnWithAClimb) {
    Open([](GameState& account) {
        account.AllTowerStates = {{.Champion = NewChampion(PlayerClass::BARD)}, ClimbOf(PlayerClass::THIEF)};
        account.AllTowerStates[1].Champion->zoneLevel = "Tower_Medium";
        account.AllTowerStates[1].Champion->currentMapData = "Tower_Floor";
        account.LastTowerStateSelectedIndex = 1;
    });
    Tap("Some/Climb");
    // A second tap while the first is still at work must not upset the climb.
    Tap("Some/Climb");
    Run(4);
    ASSERT_EQ(Scenes::Active().name, "MapV2");
    EXPECT_EQ(started, "Tower Tower_Medium 0");
    EXPECT_EQ(Game().playerState->playerClass, "THIEF");
    Wait("TowerMapPopup");
    Run(1);
    Tap("Overlays/Edges/Hero/Button");
    Wait("CharacterInfo/Panel/Content/Hero");
    Run(1);
    Tap("Overlays/Edges/Hero/Button");
    Gone("CharacterInfo");
}

TEST_F(EndlessTowerTest, HonoursThoseWhoReachedTheTop) {
    Open([](GameState& account) {
        account.HallOfFameSlimes = {{.Champion = NewChampion(PlayerClass::BARD)},
                                    {.Champion = NewChampion(PlayerClass::THIEF), .favorite = true, .TotalResets = 12},
                                    {.Champion = NewChampion(PlayerClass::WARRIOR), .favorite = true}};
    });
    // Looked up at each use, as a list that reuses its rows may show a place in another object
    // later.
    auto picture = [&](int place) {
        return NumberedPath(*Find("EndlessTowerPanel/Hall/Frames").Get<RecyclingList>()->Shown(place)) + "/Picture";
    };
    auto shown = [&] {
        std::string classes;
        for (int i = 0; i < 3; i++) {
            Tap(picture(i));
            Run(1);
            classes += Find("HallOfFameDeravInfoViewPopup/Panel/Ribbon/Title").Get<Label>()->text + " ";
            Tap("HallOfFameDeravInfoViewPopup/Panel/CloseButton");
            Run(1);
        }
        return classes;
    };
    Tap("EndlessTowerPanel/Fame");
    Run(1);
    // Favourites come first and keep the order of the account: Thief and Warrior, then Bard.
    EXPECT_EQ(shown(), "Thief Warrior Bard ");
    Tap(picture(2) + "/Content/Star");
    EXPECT_TRUE(Account().HallOfFameSlimes[0].favorite);
    // Leaving the hall and coming back shows the new order. Now that all three are favourites, it
    // is that of the account.
    Tap("EndlessTowerPanel/Champions");
    Tap("EndlessTowerPanel/Fame");
    Run(1);
    EXPECT_EQ(shown(), "Bard Thief Warrior ");

    for (int i = 0; i < 3; i++) {
        // Place 0 each time, as the others move up.
        Tap(picture(0) + "/Content/Delete");
        Run(1);
        Tap("ConfirmDeleteChampionPopup/Panel/Content/Yes");
        Run(1);
    }
    EXPECT_TRUE(Find("EndlessTowerPanel/Hall/Empty").IsActiveInTree());
    Kill();
    EnterCity();
    // They are hidden and not erased, so all three are still in the account.
    ASSERT_EQ(Account().HallOfFameSlimes.size(), 3u);
    for (auto& slime : Account().HallOfFameSlimes) EXPECT_TRUE(slime.hidden);
}

// On the panel, and up the clock.
TEST_F(EndlessTowerTest, BearsTheClumsiestPlayer) {
    for (int number : {1, 2, 3, 4}) {
        Open([&](GameState& account) {
            account.AllTowerStates = {ClimbOf(PlayerClass::THIEF), {.Champion = NewChampion(PlayerClass::BARD)}};
            account.AllTowerStates[0].Champion->zoneLevel = "Tower_Medium";
            account.AllTowerStates[0].Champion->currentMapData = "Tower_Floor";
            account.HallOfFameSlimes = {{.Champion = NewChampion(PlayerClass::BARD)},
                                        {.Champion = NewChampion(PlayerClass::THIEF)}};
        });
        // Odd numbers begin with the climb, even ones on the panel.
        if (number % 2) Tap("Some/Climb");
        PlayRestlessly(number, 40);
        Kill();
        SaveManager::DeleteAllData(); // it may have bought a way that the next start would show
    }
}

} // namespace
