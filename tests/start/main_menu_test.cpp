// The title: from the first tap to where it leads.
#include "start/main_menu.h"

#include "app/popup_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/scenes.h"
#include "engine/storage/preferences.h"
#include "support/player.h"

namespace {

// A test may call Start more than once. Each call stands for another launch, and what the account
// held before is expected to be there again.
class MainMenuTest : public PlayerTest {
protected:
    static GameState& Account() { return *Game().CurrentGameState(); }
    void StartAndWait() {
        // The instance is asked for first, since Game() can't be used without one. The loop has no
        // limit of its own.
        Start("Menu");
        while (!GameManager::Instance() || !Game().Initialized()) Run(0.1f);
        Run(0.5f);
    }
    // The two seconds let the change of scene finish before a test asks which one is active.
    void TapToStart() {
        Tap("TapToStart");
        Run(2);
    }
};

TEST_F(MainMenuTest, TheFirstTapBeginsTheTutorial) {
    Start("Menu");
    Run(0.1f);
    Tap("TapToStart"); // before the game is ready
    // The tap isn't repeated, so this passes only if the menu remembers it until loading is done.
    Run(5);
    EXPECT_EQ(Scenes::Active().name, "MapV2");
    auto& hero = *Account().currentDeravState;
    EXPECT_EQ(hero.Class, "WARRIOR_TUTORIAL");
    EXPECT_EQ(hero.currentMapData, "Tutorial_Zone");
    EXPECT_FALSE(hero.GameSeed.empty());
    // A copy to compare with after the next launch, where the state is fetched anew instead of
    // through hero.
    auto seed = hero.GameSeed;

    StartAndWait(); // and goes on with it
    TapToStart();
    EXPECT_EQ(Scenes::Active().name, "MapV2");
    // The scene alone would also fit a tutorial begun afresh; the same seed shows that it is the
    // same run.
    EXPECT_EQ(Account().currentDeravState->GameSeed, seed);

    // Even a lost tutorial counts as gone through.
    Game().FinishRun(false);
    StartAndWait(); // nobody has to go through it twice
    TapToStart();
    EXPECT_EQ(Scenes::Active().name, "City");
}

TEST_F(MainMenuTest, AfterTheTutorialsATapLeadsToTheCity) {
    StartAndWait();
    Account().TutorialsCompleted = {1};
    TapToStart();
    EXPECT_EQ(Scenes::Active().name, "City");
}

TEST_F(MainMenuTest, NobodyLeavesBeforeOneOfTwoGamesIsChosen) {
    StartAndWait();
    // Both sides hold the same account, so either choice leads to the same place. They must be
    // stored before the next Start, which is to find them.
    SaveManager::SavePref(SaveManager::PENDING_CLOUD_GAME_STATE_KEY, ToSaveText(Account()));
    SaveManager::SavePref(SaveManager::PENDING_LOCAL_GAME_STATE_KEY, ToSaveText(Account()));
    Preferences::SetInt(SaveManager::HAS_PENDING_GAME_STATE_KEY, 1);

    Start("Menu");
    Run(0.1f);
    Tap("TapToStart"); // before the game is ready
    Wait("StateSelectionPopup");
    // Time enough for the early tap to lead away, if it still counted.
    Run(3);
    Tap("Local/Choose");
    Run(1);
    Tap("ConfirmStateSelectionPopup/Panel/Content/Yes");
    Run(3);
    // The choice doesn't set off by itself either: it takes a new tap, and the tutorial is still
    // ahead of this account.
    EXPECT_EQ(Scenes::Active().name, "Menu");
    TapToStart();
    EXPECT_EQ(Scenes::Active().name, "MapV2");
}

TEST_F(MainMenuTest, TheBackKeyAsksBeforeTheGameEnds) {
    StartAndWait();
    // Exactly one popup: a second question laid over the first by the second press would fail
    // here.
    auto isAsking = [] { return PopupManager::Instance()->AllActivePopups().size() == 1; };
    PressKey(Key::Back);
    Run(0.5f);
    PressKey(Key::Back); // nothing more
    Run(0.5f);
    ASSERT_TRUE(isAsking());
    Tap("\"Stay\"");
    Run(0.5f);
    EXPECT_FALSE(isAsking() || Application::quitting);
    PressKey(Key::Back);
    Run(0.5f);
    Tap("\"Leave\"");
    EXPECT_TRUE(Application::quitting);
}

TEST_F(MainMenuTest, ItShowsTheLastBattle) {
    StartAndWait();
    Game().saveManager->InitBaseState(SaveManager::CreateStateData(*Game().GetDeravClass("Thief")));
    Game().SetupState(Game().CurrentPlayerState());
    // The encounter has to be in place before StartBattle. Its cellar and the thief are what the
    // title must show later.
    Game().EncounterData = std::make_shared<EncounterData>(
        std::vector{Definitions::Find<EnemyAIBase>("Enemies/RollingPin")}, "CellarEnviroment", false, false, 1);
    Game().StartBattle();
    Run(2);

    Start("Menu");
    Run(0.2f);
    Wait("Title/Cellar");
    Wait("Title/DeravView/THIEF");
    // One place and one hero at a time: the others have to be switched off.
    EXPECT_FALSE(Find("Title/Clearing").IsActive() || Find("Title/Warrior").IsActive());
}

} // namespace
