// From scene to scene, and through the whole start of the game.
#include "app/scene_transition_manager.h"

#include <thread>

#include "core/game_manager.h"
#include "devtools/battle_starter.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/texture.h"
#include "engine/motion/animator.h"
#include "support/player.h"
#include "support/restless_player.h"

namespace {

// Follows the scene transition manager through its events, its current scene and the scene that is
// really active. A change is asked for with ChangeScene, the new scene is loaded behind a cover,
// the callback runs, and OnTransitionOut follows when the cover goes. The tests let measured
// amounts of game time pass to look at the moments in between. They also cover the way back from
// the credits, the clock of time played and whether pictures are complete when the cover lifts.
class SceneTransitionManagerTest : public PlayerTest {
protected:
    static SceneTransitionManager& Transitions() { return *Game().sceneTrantitionManager; }
    std::vector<std::string> events;
};

TEST_F(SceneTransitionManagerTest, TheGameStartsWithItsTitle) {
    Start();
    int heard = 0;
    // Both events feed the same counter, so the expected 1 holds for loads and unloads together.
    Transitions().OnSceneLoadedEv.Add(&Transitions(), [&] { heard++; });
    Transitions().OnSceneUnloadedEv.Add(&Transitions(), [&] { heard++; });
    Wait("Loading/Bar");
    Wait("Menu/Hud/TapToStart");
    Gone("FirstLoadingScreen", 5);
    EXPECT_EQ(heard, 1) << "the first scene doesn't count";
    EXPECT_EQ(Scenes::Active().name, "Menu");
}

TEST_F(SceneTransitionManagerTest, TheCallbackRunsBehindTheCover) {
    Start("Menu");
    Run(0.1f);
    Transitions().OnTransitionOut.Add(&Transitions(), [&] { events.push_back("uncovered"); });
    Transitions().ChangeScene(Scene::Credits, [&] { events.push_back(Scenes::Active().name); });
    // The manager names its target at once, while the active scene is still the menu 0.3 seconds
    // later and the credits by 0.5.
    EXPECT_EQ(Transitions().CurrentScene(), Scene::Credits);
    Run(0.3f);
    EXPECT_EQ(Scenes::Active().name, "Menu");
    Run(0.2f);
    // The callback wrote down the active scene, so this one entry proves both that it has run and
    // that the credits were already loaded. The cover has not left yet, or there would be a second
    // entry.
    EXPECT_THAT(events, testing::ElementsAre("Credits"));
    Run(1);
    EXPECT_THAT(events, testing::ElementsAre("Credits", "uncovered"));
}

TEST_F(SceneTransitionManagerTest, CreditsLeadBackWhereTheyWereOpened) {
    Start("City");
    Run(0.1f);
    Transitions().ChangeScene(Scene::City);
    Run(2);
    Transitions().ChangeScene(Scene::Credits);
    Wait("Credits/Back");
    Run(1);
    Tap("Credits/Back");
    Run(2);
    EXPECT_EQ(Scenes::Active().name, "City");

    Transitions().ChangeScene(Scene::Credits); // and by themselves, once all has rolled by
    Run(60);
    EXPECT_EQ(Scenes::Active().name, "City");
}

TEST_F(SceneTransitionManagerTest, OfTwoChangesTheLastOneStays) {
    Start("Menu");
    Run(0.1f);
    Transitions().ChangeScene(Scene::City);
    // After 0.2 seconds the city can't be loaded yet, as the test of the callback still finds the
    // old scene at 0.3. The second change therefore arrives in the middle of the first.
    Run(0.2f);
    Transitions().ChangeScene(Scene::Credits);
    Run(3);
    EXPECT_EQ(Scenes::Active().name, "Credits");
    EXPECT_NO_THROW(Tap("Credits/Back")) << "the cover left with the last one";
}

TEST_F(SceneTransitionManagerTest, AnEarlyTapOnTheTitleLeadsOn) {
    Start();
    Wait("Menu/Hud/TapToStart");
    auto tap = [this] {
        // Tap throws while something covers its target. Turning that into false lets the loop
        // below try again.
        try {
            Tap("Menu/Hud/TapToStart");
            return true;
        } catch (const std::runtime_error&) {
            return false;
        } // the first screen still lies over it
    };
    // Tries up to 300 times, 0.05 seconds apart, which makes 15 seconds, and stops at the first
    // tap that lands.
    for (int i = 0; i < 300 && !tap(); i++) Run(0.05f);
    Gone("Menu", 20);
    Run(1);
    EXPECT_TRUE(RestlessPlayer(1).FindsSomething());
}

TEST_F(SceneTransitionManagerTest, PlayIsTimedOnTheMapAndInBattle) {
    Start("Menu");
    Run(0.1f);
    auto& played = Game().TimeSpentPlayingFromLastPlayerSave;
    // The order of the cases matters, because the scene before counts too: Battle keeps the clock
    // running after MapV2 but not after Credits.
    const struct {
        Scene scene;
        bool runs;
    } cases[] = {{Scene::MapV2, true},    {Scene::Battle, true},  {Scene::City, false}, {Scene::MapV2, true},
                 {Scene::Credits, false}, {Scene::Battle, false}, {Scene::MapV2, true}, {Scene::Menu, false}};
    for (auto& [scene, runs] : cases) {
        Run(0.02f); // and never so long that a scene is loaded
        Transitions().ChangeScene(scene);
        EXPECT_EQ(played.IsRunning(), runs) << NameOf(scene);
        // Entering the map starts the count anew, even when the clock was already running. No
        // frame runs between the change and this check, so exactly 0 is expected.
        if (scene == Scene::MapV2) {
            EXPECT_EQ(TotalSeconds(played.Elapsed()), 0);
        }
    }
}

TEST_F(SceneTransitionManagerTest, NothingIsCoarseOnceTheCoverLeaves) {
    options.width = 720, options.height = 1280;
    Start("Menu");
    Run(0.1f);
    // Succeeds once 30 frames have been seen without the cover, within at most 300, and fails at
    // the first uncovered frame that still waits for pictures. Frames before the wanted scene is
    // active are not counted.
    auto leadsOnSharply = [](Scene scene) {
        int frames = 0, uncovered = 0;
        for (int i = 0; i < 300 && uncovered < 30; i++) {
            App::RunFrame();
            if (Scenes::Active().name != NameOf(scene)) continue;
            // Nothing comes in the first frames, then all of it: however fast this machine is.
            Sprites::timeForLoading = ++frames < 6 ? 0 : 1000;
            DrawFrame();
            bool covered = Transitions().Get<Animator>()->GetBool("covered");
            if (!covered && ArePicturesComing()) return false;
            uncovered += !covered;
            // From the sixth frame on it draws until no picture is left to come, with real pauses
            // so that loading gets on. The result then doesn't hang on the speed of the disk.
            for (; frames >= 6 && ArePicturesComing(); DrawFrame())
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return uncovered == 30;
    };
    Transitions().ChangeScene(Scene::City);
    EXPECT_TRUE(leadsOnSharply(Scene::City));
    auto& starter = Object::Create("Battle")->Add<BattleStarter>();
    // The starter is made in the city but has to last into the battle scene, so the change must
    // not destroy it.
    starter.GetObject().SurviveSceneChanges();
    starter.enemies = "MossSnail+PantryAnt+Aphid";
    EXPECT_TRUE(leadsOnSharply(Scene::Battle));
    // This setting is shared by the whole program and would otherwise reach into later tests.
    Sprites::timeForLoading = {};
}

} // namespace
