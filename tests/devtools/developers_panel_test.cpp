// The developer's panel in front of a game that is played, and what it notes about runs.
#include "core/game_events.h"
#include "core/set_up_game.h"
#include "devtools/battle_starter.h"
#include "devtools/option_widgets.h"
#include "devtools/run_gatherer_manager.h"
#include "devtools/run_starter.h"
#include "engine/storage/preferences.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "support/battle_player.h"

namespace {

class DevelopersPanelTest : public BattlePlayerTest {
protected:
    // Waits for the game to be initialised before the panel is used; taps made earlier could meet
    // a game that is not ready.
    void OpenPanel() {
        Start("BattleDebug");
        WaitFor([] { return Game().Initialized(); });
        Run(0.5f);
    }
    // May be called again within a test. Until FinishRun is called, a further call counts as
    // another map of the same run, which the notes test relies on.
    void BeginRun() {
        Game().ContinueGame(NewHeroOnMap("WARRIOR", "1"), true);
        Wait("MapV2/Hud", 20);
        Run(3);
    }
    static RunGathererManager& Notes() { return *RunGathererManager::Instance(); }
};

} // namespace

TEST_F(DevelopersPanelTest, ChangesWhatIsPlayed) {
    OpenPanel();
    Tap("Gold/Controls/More");
    EXPECT_EQ(Get("Gold.NumberSliderOption.currentAmount"), "200");
    Tap("Gold/Controls/Amount");
    // 9950 is only 50 below the upper limit, so the next tap on More has to stop at 10000.
    Type("9950");
    Tap("Gold/Controls/More");
    EXPECT_EQ(Get("Gold.NumberSliderOption.currentAmount"), "10000") << "the buttons keep the limits";

    // Stepping back from index 0 must wrap to the end, and stepping on must wrap to 0 again. The
    // last index is not fixed here; a list of 22 or more entries passes.
    Tap("Event/Controls/Previous");
    EXPECT_GT(Scenes::FindFirst<OptionsSliderOption>()->optionIndex, 20) << "from the first one to the last one";
    Tap("Event/Controls/Next");
    EXPECT_EQ(Scenes::FindFirst<OptionsSliderOption>()->optionIndex, 0);

    Tap("Fold");
    BeginRun();
    Tap("Fold");
    // The slider still holds 10000 from before the run began, and that amount is what the hero
    // must end up with.
    Tap("Gold/Controls/Give");
    EXPECT_EQ(Game().playerState->Gold, 10000);
    Tap("Map/Controls/Next");
    Run(5);
    EXPECT_EQ(Game().CurrentPlayerState()->mapLevel, 1);
    EXPECT_TRUE(Map::Instance()->currentMap);
    Tap("Event/Controls/Try");
    Run(1);
    EXPECT_TRUE(PopupManager::Instance()->ArePopupsOpen());
}

TEST_F(DevelopersPanelTest, ABattleIsFoughtByTheHeroWhoWasAskedFor) {
    StartGame();
    // A saved hero from a previous start must not win over the one the starter asks for, so the
    // state is saved before the game is killed and started anew.
    Account().currentDeravState = NewHero(); // of an earlier start
    Saves().SaveGameState();
    Kill();
    Start([] {
        auto first = SetUpGame();
        auto& starter = Object::Create("Starter")->Add<BattleStarter>();
        // The starter is created during set-up and has to outlive the scenes that follow, or its
        // settings would be lost with the first change.
        starter.GetObject().SurviveSceneChanges();
        starter.enemies = "Aphid";
        starter.heroClass = "BARD";
        starter.cards = "bread_knife";
        return first;
    });
    // The instance is tested first, so Hero() is not asked for while there is no battle yet.
    WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    EXPECT_EQ(Hero().playerState->playerClass, "BARD");
    EXPECT_TRUE(std::ranges::any_of(Hero().inventory->Items(),
                                    [](auto* card) { return card->itemInfo->name == "bread_knife"; }));
}

TEST_F(DevelopersPanelTest, NotesEachMapOfARunOnce) {
    OpenPanel();
    Tap("Fold");
    BeginRun();
    // Completing the map closes its notes while the run stays open. The next BeginRun then adds a
    // second map, and FinishRun files both as one run.
    LiveScene::Tell(OnMapCompleted());
    BeginRun();
    Game().FinishRun(false);
    ASSERT_EQ(Notes().allRuns.size(), 1u);
    EXPECT_EQ(Notes().allRuns[0].maps.size(), 2u);

    Run(1);
    BeginRun();
    Game().FinishRun(true); // behind the boss's door the run is over before its map is
    // This event arrives after the run was filed. It must neither add a second map to that run nor
    // leave one behind in the current run.
    LiveScene::Tell(OnMapCompleted());
    ASSERT_EQ(Notes().allRuns.size(), 2u);
    EXPECT_EQ(Notes().allRuns[1].maps.size(), 1u);
    EXPECT_TRUE(Notes().currentRun.maps.empty());
    EXPECT_EQ(Preferences::GetText("GathererData"), ToSaveText(Notes().allRuns));

    Run(3);
    Tap("Fold");
    Tap("\"Runs so far\"");
    // One of the two noted runs was won, which makes 50%.
    Wait("\"50%\"");
    Run(2);
    Tap("\"Lost\"");
    // The lost run holds two maps, both begun through BeginRun in the same way, so the same label
    // is expected twice.
    for (auto* level : {"Map Level 1", "Map Level 1"}) {
        Tap("Map/Next");
        Wait("\"" + std::string(level) + "\"");
    }
}

TEST_F(DevelopersPanelTest, NotesWhatABattleHasCost) {
    Fight({"MossSnail", "Aphid"});
    Object::Create("Notes")->Add<RunGathererManager>();
    // The gatherer was added after the battle had begun, so the start is told to it by hand.
    LiveScene::Tell(StartBattleEvent());
    Hero().CalculateAndApplyDamage(7, Element::normal, false, true, false);
    for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
        enemy->CalculateAndApplyDamage(10000, Element::normal, false, true, false);
    // The entry for the battle appears once the enemies are dead. The 7 points the hero lost are
    // noted as a change of -7, and the names of the two enemies share one text with a slash.
    WaitFor([] { return !Notes().currentMap.enemyDamages.empty(); });
    auto& battle = Notes().currentMap.enemyDamages.at(0);
    EXPECT_EQ(battle.damage, -7);
    EXPECT_NE(battle.enemyName.find('/'), std::string::npos);
}
