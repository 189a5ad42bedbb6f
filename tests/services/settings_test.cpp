/*
 * Plays the settings popup: the tests tap its rows, then look at the words shown, at Preferences
 * and at engine values such as the frame rate. Open starts the canvas from the beginning and can
 * be called again within a test, while OpenSettings only opens the popup. A test that changes what
 * the rows depend on closes all popups, runs a moment and opens the settings again, so that the
 * rows are worked out anew.
 */
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "arena/arena_manager.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_cloud_save.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"
#include "services/service_settings.h"
#include "support/player.h"
#include "support/real_service.h"

class SettingsTest : public PlayerTest {
protected:
    void SetUp() override { Open(); }
    void Open() {
        Start("Ui/PopupCanvas");
        Run(1);
        OpenSettings();
    }
    void OpenSettings() {
        PopupManager::Instance()->OpenPopup("SettingsPopup");
        Wait("SettingsPopup");
        Run(0.5f); // it grows
    }
};

TEST_F(SettingsTest, ChangeEveryWordAtOnce) {
    Wait("\"Settings\"");
    Tap("Language/Next");
    Wait("\"Ajustes\"");
    // The space before the percent sign belongs to the second language: numbers have to change
    // with the words, and AreKept sees "100%" without it in the first.
    Wait("\"100 %\"");
    EXPECT_EQ(Preferences::GetInt("LocaleKey", -1), 1);
    Tap("Language/Next");
    Wait("\"Settings\"");
}

TEST_F(SettingsTest, AreKept) {
    Wait("\"100%\"");
    // The handle is let go over the text of the row, and the volume has to end at exactly 0, not
    // merely near it.
    Drag("Sounds/Slider/Way/Handle", "Sounds/Text");
    Wait("\"0%\"");
    EXPECT_EQ(Preferences::GetFloat("SFXVolume", 1), 0);
    EXPECT_EQ(Screen::targetFrameRate, 60);
    Tap("Battery/Toggle");
    EXPECT_EQ(Screen::targetFrameRate, 30);
    EXPECT_EQ(ParticleSystem::density, 0.5f);
    // Starts the canvas again without touching the toggle, so the 30 frames and the switched
    // toggle have to come from what was kept.
    Open();
    EXPECT_EQ(Screen::targetFrameRate, 30);
    EXPECT_EQ(Get("Battery/Toggle.Toggle.on"), "true");
}

TEST_F(SettingsTest, DependOnTheScene) {
    // Find also returns rows that are hidden, so finding one proves nothing; whether it is active
    // decides.
    auto isShown = [this](const char* row) { return Find(row).IsActiveInTree(); };
    EXPECT_TRUE(isShown("Ways/Credits") && !isShown("AskTurn") && !isShown("AskArena"));
    ArenaManager::StartRun(*Game().GetArenaDeravClass(PlayerClass::WARRIOR), false);
    Game().sceneTrantitionManager->ChangeScene(Scene::ArenaShop);
    Run(3);
    PopupManager::Instance()->OpenPopup("SettingsPopup");
    Run(0.5f);
    EXPECT_TRUE(!isShown("Ways/Credits") && !isShown("AskTurn") && isShown("AskArena"));
    Tap("AskArena/Toggle");
    EXPECT_EQ(Preferences::GetInt("ConfirmFightInArenaPopup"), 1) << "not to be asked any more";
}

TEST_F(SettingsTest, EndATutorialThatSomebodyOnlyLookedAtAgain) {
    // Answers whether the tutorial hero is still the current one after the player has left for the
    // menu. With no zone completed it stays and can be played on; with Ruins_Easy completed the
    // tutorial was only a second look, and the hero goes.
    auto keepsHero = [this](std::vector<std::string> zonesCompleted) {
        Open();
        auto& game = Game();
        auto hero = SaveManager::CreateStateData(*game.GetDeravClass(PlayerClass::WARRIOR_TUTORIAL));
        hero->zoneLevel = "TutorialZoneDefinition";
        game.saveManager->InitBaseState(hero);
        game.SetupState(hero);
        game.CurrentGameState()->zonesCompleted = std::move(zonesCompleted);
        // A reference into the account, so after the taps it shows what leaving did to the list
        // that is emptied here.
        auto& lessons = game.CurrentGameState()->TutorialsCompleted;
        lessons.clear();
        Tap("Ways/Leave");
        Run(0.5f);
        Tap("ReturnToMenuPopup/Panel/Content/Yes");
        Run(0.1f);
        EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
        // The lessons stay open exactly as long as a hero is left: a kept hero goes with an empty
        // list, a dropped one with a filled list.
        EXPECT_EQ(lessons.empty(), bool(game.playerState));
        return game.CurrentPlayerState() == hero;
    };
    EXPECT_TRUE(keepsHero({}));
    EXPECT_FALSE(keepsHero({"Ruins_Easy"}));
}

TEST_F(SettingsTest, TakeStarsOnlyWithWords) {
    EXPECT_FALSE(Find("Ways/Feedback").IsActiveInTree()) << "there is nobody to read them";
    // Without an address the feedback row is hidden. It looks at the address when the popup opens,
    // hence the closing and opening below.
    auto& address = const_cast<ServiceSettings&>(ServiceSettings::Get()).surveyAddress;
    address = "http://127.0.0.1:1/"; // nobody answers there
    PopupManager::Instance()->CloseAllPopups(true);
    Run(0.1f);
    OpenSettings();
    Tap("Ways/Feedback");
    Run(0.5f);
    Tap("Star3");
    // The third star lights itself and those before it: 1 to 3 are on, 4 and 5 stay off.
    for (int i = 1; i <= 5; i++) EXPECT_EQ(Find("Star" + std::to_string(i) + "/On").IsActiveInTree(), i <= 3) << i;
    Tap("\"Send\"");
    Gone("SurveyPopup");
    EXPECT_TRUE(Find("Ways/Feedback").IsActiveInTree()) << "nothing was sent, so they are asked again";

    Tap("Ways/Feedback");
    Run(0.5f);
    Tap("Star4");
    Tap("Words");
    Type("Lovely snails");
    Tap("\"Send\"");
    // The sending fails here, and the words and the four stars must be there again when the survey
    // is next opened, so that nobody has to type twice.
    Wait("SurveyFailedPopup", 10);
    Run(0.5f);
    Tap("SurveyFailedPopup/Panel/Content/Yes");
    Gone("SurveyFailedPopup");
    Tap("Ways/Feedback");
    Run(0.5f);
    Wait("\"Lovely snails\"");
    EXPECT_TRUE(Find("Star4/On").IsActiveInTree());
}

TEST_F(SettingsTest, LetAGuestSignInWhereThereIsACloud) {
    Wait("\"Your game is saved on this device.\"");
    EXPECT_FALSE(Find("Content/Account").IsActive());
    // With this cloud save in place the row about the device gives way to the row about the
    // account, once the popup is opened anew.
    Platform::Get().cloudSave = std::make_unique<PassesForReal<LocalCloudSave>>();
    PopupManager::Instance()->CloseAllPopups(true);
    Run(0.1f);
    OpenSettings();
    EXPECT_FALSE(Find("Content/Saved").IsActive());
    // Remembered before the tap: signing in has to keep the guest's account, not lead to another
    // one with an empty game.
    auto player = AuthorizationManager::PlayerId();
    Tap("Account/SignIn");
    Gone("Account/SignIn");
    Run(1);
    EXPECT_FALSE(AuthorizationManager::IsGuest());
    EXPECT_EQ(AuthorizationManager::PlayerId(), player);
    Wait("\"Signed in. Your game has a copy in the cloud.\"");
}
