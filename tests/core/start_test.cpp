/*
 * Starts the whole game against a local network and cloud and checks that an account survives
 * whatever goes wrong on the way. The tests share one pattern: change Gold, save, then Kill or
 * Reinstall, start again and compare the running account with the copy in the cloud.
 * LocalNetwork's faults stay set across starts, so a test that goes on afterwards has to call
 * Repair first.
 */
#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

#include "core/game_test.h"
#include "core/set_up_game.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_cloud_save.h"
#include "services/authorization_manager.h"
#include "services/time_utils.h"

namespace {

class StartTest : public GameTest {
protected:
    static std::string CloudAccount() {
        // Reads the stored item past the running game, so a test sees what has arrived and not
        // what the game believes it has sent. No item yet counts as an empty text.
        auto item = LocalCloudSave::Read(AuthorizationManager::PlayerId(), SaveManager::CLOUD_GAME_SAVE_PATH);
        return item ? item->value : "";
    }
    static float CloudGold() {
        // Parsed into an account of its own, so that looking at the cloud leaves the one being
        // played untouched.
        GameState account;
        FromSaveText(CloudAccount(), account);
        return account.Gold;
    }
    // What the device kept is gone, the player is the same.
    void Reinstall() {
        Quit();
        Preferences::DeleteAll();
    }
};

TEST_F(StartTest, MakesAnAccountAndTellsWhenTheGameIsReady) {
    int begun = 0, completed = 0;
    // The handlers are added between setting up and the first frames; added after Start they could
    // miss the beginning.
    Start([&] {
        auto first = SetUpGame();
        Game().OnGameInitializationBegun.Add(&Game(), [&] { begun++; });
        // Adds 1 only if the game already calls itself initialized while the event is running, so
        // the 1 expected below stands for one event at the right moment.
        Game().OnGameInitializationCompleted.Add(&Game(), [&] { completed += Game().Initialized(); });
        return first;
    });
    EXPECT_FALSE(Game().Initialized());
    Run(5);
    EXPECT_EQ(begun, 1);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Account().stateVersion, SaveManager::CURRENT_STATE_VERSION);
    EXPECT_EQ(Account().CosmeticsState.ShrineCosmeticsByClassTypeMap.Size(), Game().DeravClasses().size());
    EXPECT_TRUE(Preferences::Has(SaveManager::GAME_SAVE_PATH));
    EXPECT_FALSE(CloudAccount().empty());

    // Game time runs at double speed here, yet the server's clock has to advance by about 5 and
    // not by 10.
    auto time = Game().timeUtils->FakeUtcNowServer();
    Clock::timeScale = 2;
    Run(5);
    EXPECT_NEAR(TotalSeconds(Game().timeUtils->FakeUtcNowServer() - time), 5, 1);

    // A scene that carries a game of its own changes nothing.
    Object::Instantiate("Game");
    Run(0.1f);
    EXPECT_EQ(Scenes::FindAll<GameManager>().size(), 1u);
    EXPECT_TRUE(Game().Initialized());
}

// Two windows on one account would write over each other's progress.
TEST_F(StartTest, OneWindowPlaysOnAnAccount) {
    // The child process holds the account open and the parent tries to open it too. The pipe tells
    // the parent when the child has got that far, without guessing at a delay.
    int started[2];
    ASSERT_EQ(pipe(started), 0);
    pid_t first = fork();
    if (first == 0) {
        Start();
        Run(5);
        // The child stays in pause with the game open until it is killed. _exit ends it without
        // the exit handlers it shares with the parent's test program.
        if (write(started[1], "!", 1) == 1) pause();
        _exit(1);
    }
    char sign = 0;
    ASSERT_EQ(read(started[0], &sign, 1), 1);
    EXPECT_THROW(App::Open(options, SetUpGame), App::IsOpenElsewhere);
    // SIGKILL leaves the child no chance to tidy up, so its hold on the account has to end with
    // the process. Waiting for its end comes first, or the next start could still meet it.
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    StartGame();
    EXPECT_TRUE(Game().Initialized());
}

TEST_F(StartTest, WaitsForNoService) {
    ASSERT_LT(StartGame(), 5);
    Account().Gold = 77;
    Saves().SaveGameState();

    std::vector<Request> requests{Request::StartServices,      Request::SignIn,    Request::LoadCloud,
                                  Request::FetchConfiguration, Request::SaveCloud, Request::StartCrashReports};
    for (auto request : requests) {
        // Assigning the whole map leaves just this one request at fault. A delay of 1000 lies far
        // beyond the limit of 25, so the start has to go on without the answer.
        LocalNetwork::faults = {{request, {.delay = 1000}}};
        EXPECT_LT(StartGame(), 25) << int(request) << " never answers";
        EXPECT_EQ(Account().Gold, 77);
    }
    LocalNetwork::faults.clear();
    // Now all of them refuse at once, and after that the device is offline altogether.
    for (auto request : requests) LocalNetwork::faults[request].failure = ServiceFailure::Refused;
    EXPECT_LT(StartGame(), 15);
    EXPECT_EQ(Account().Gold, 77);
    LocalNetwork::Repair();
    LocalNetwork::offline = true;
    EXPECT_LT(StartGame(), 15);
    EXPECT_EQ(Account().Gold, 77);
    TakeErrors();
}

// The worst that can happen to a player: a new and empty account in place of the real one.
TEST_F(StartTest, NeverReplacesAnAccountThatItCannotSee) {
    ASSERT_LT(StartGame(), 5);
    Account().Gold = 500;
    Saves().SaveGameState(true);
    Run(0.1f);
    ASSERT_EQ(CloudGold(), 500);
    Reinstall();

    // The device is empty and the cloud refuses to show its account, so the game begins at 0.
    // Saving the 3 Gold earned since must leave the 500 online alone.
    LocalNetwork::faults[Request::LoadCloud].failure = ServiceFailure::Refused;
    ASSERT_LT(StartGame(), 25);
    EXPECT_EQ(Account().Gold, 0);
    Account().Gold = 3;
    Saves().SaveGameState(true);
    Run(0.1f);
    EXPECT_EQ(CloudGold(), 500);
    TakeErrors();

    LocalNetwork::Repair();
    // Now both accounts can be seen, 3 here and 500 online, and neither may win before the player
    // has chosen.
    ASSERT_LT(StartGame(), 5);
    EXPECT_EQ(Account().Gold, 3) << "played until the player has chosen";
    EXPECT_EQ(CloudGold(), 500);
    Wait("StateSelectionPopup");
    Run(3);
    // Choosing the local account and then answering No must lead back to the choice with nothing
    // decided.
    Tap("Local/Choose");
    Wait("ConfirmStateSelectionPopup");
    Run(1);
    Tap("ConfirmStateSelectionPopup/Panel/Content/No");
    Gone("ConfirmStateSelectionPopup");
    Tap("Cloud/Choose");
    Wait("ConfirmStateSelectionPopup");
    Run(1);
    Tap("ConfirmStateSelectionPopup/Panel/Content/Yes");
    Gone("StateSelectionPopup");
    Run(3);
    EXPECT_EQ(Account().Gold, 500);
    EXPECT_FALSE(SaveManager::HasPendingStateConflicts());

    // Another start shows that the choice was stored and that the question doesn't come back.
    Kill();
    ASSERT_LT(StartGame(), 5);
    EXPECT_EQ(Account().Gold, 500);
    EXPECT_FALSE(SaveManager::HasPendingStateConflicts());
}

TEST_F(StartTest, ADamagedAccountReplacesNoneOnlineWithoutAQuestion) {
    ASSERT_LT(StartGame(), 5);
    Account().Gold = 500;
    Saves().SaveGameState(true);
    Run(0.1f);
    auto whole = Preferences::GetText(SaveManager::GAME_SAVE_PATH);
    auto damaged = whole;
    // Eleven characters are the 7 of the key with its colon and the 4 after them. What takes their
    // place opens a quote right before a letter, so Gold no longer holds a number.
    damaged.replace(damaged.find("\"Gold\":"), 11, "\"Gold\":\"a");
    for (auto& text : {std::string("{}"), std::string("{\"foreign\":1}"), damaged}) {
        Preferences::SetText(SaveManager::GAME_SAVE_PATH, text);
        Kill();
        ASSERT_LT(StartGame(), 5);
        Saves().SaveGameState(true);
        Run(0.1f);
        EXPECT_EQ(CloudGold(), 500);
        EXPECT_TRUE(SaveManager::HasPendingStateConflicts()) << text.substr(0, 20);
    }
    TakeErrors();
}

TEST_F(StartTest, TakesTheAccountAlongToANewInstallation) {
    ASSERT_LT(StartGame(), 5);
    Account().Gold = 500;
    auto hero = NewHero();
    hero->EXP = 2;
    Account().currentDeravState = hero;
    Saves().InitBaseState(hero);
    Saves().SaveGameState(true);
    // The two saves differ in EXP, 2 and then 3, so the 3 expected after the reinstallation shows
    // that the later one came back.
    hero->EXP = 3; // only the account goes online from here on
    Saves().SaveGameState(true);
    Run(0.1f);
    Reinstall();

    ASSERT_LT(StartGame(), 5);
    EXPECT_EQ(Account().Gold, 500);
    ASSERT_TRUE(Game().CurrentPlayerState());
    EXPECT_EQ(Game().CurrentPlayerState()->EXP, 3);
    EXPECT_EQ(Game().CurrentPlayerState(), Account().currentDeravState);
}

TEST_F(StartTest, SavesWhenThePhoneTurnsAway) {
    ASSERT_LT(StartGame(), 5);
    Account().Gold = 5;
    // Nobody calls SaveGameState here: pausing has to do it, and further down losing the focus,
    // before the game is killed.
    App::Pause(true);
    Kill();
    ASSERT_LT(StartGame(), 5);
    EXPECT_EQ(Account().Gold, 5);
    Account().Gold = 6;
    Application::ChangeFocus(false);
    Kill();
    ASSERT_LT(StartGame(), 5);
    EXPECT_EQ(Account().Gold, 6);
}

} // namespace
