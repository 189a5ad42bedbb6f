/*
 * Runs the local implementation of the platform services through whole sequences of calls and
 * checks what they answer and remember. The fixture gives each test a newly installed local
 * platform, a signed-in guest and a calendar that reads the test's own clock, so a test passes
 * time by adding to that clock. Service calls return tasks, which the helpers step frame by frame
 * until they yield a value or a failure. Network faults and the calendar source are shared static
 * state, so they are reset after each test.
 */
#include "platform/platform.h"

#include <csignal>
#include <fstream>
#include <regex>
#include <sys/wait.h>

#include <gtest/gtest.h>

#include "engine/frame.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_backend.h"
#include "platform/local/local_cloud_save.h"
#include "platform/local/local_leaderboards.h"
#include "platform/local/local_phone.h"

namespace {

// Drives frames of 0.1 seconds until the task is done, so a delay inside a service passes in
// simulated time. There is no limit on the steps: a task that never finishes hangs the test. A
// failed task throws its ServiceError out of here.
template <class T> T Await(Task<T> task) {
    while (!task.Step()) Frame::Step(0.1f);
    return task.Result();
}
// Turns the expected exception into a value that can be compared; nullopt means that the task
// succeeded. Exceptions other than ServiceError pass through and fail the test.
template <class T> std::optional<ServiceFailure> FailureOf(Task<T> task) {
    try {
        Await(std::move(task));
        return std::nullopt;
    } catch (const ServiceError& error) {
        return error.Failure();
    }
}

class LocalPlatformTest : public testing::Test {
protected:
    void SetUp() override {
        Preferences::Open({});
        Restart();
        // The source captures the fixture, so it must be taken away in TearDown before the fixture
        // and its clock are destroyed.
        Calendar::SetSource([this] { return now; });
        Await(Platform::Get().accounts->SignInAnonymously());
    }
    void TearDown() override {
        LocalNetwork::Repair();
        Calendar::SetSource(nullptr);
        Frame::End();
    }
    // Stands for a new start of the game: preferences stay open while the services are replaced.
    // Tests fetch their services again afterwards instead of keeping earlier references.
    static void Restart() { Platform::Use(Platform::Local()); }
    static std::string PlayerId() { return Platform::Get().accounts->PlayerId(); }

    // The hour and the weekday matter: midnight is 10 hours away, and the next Monday is 10 March.
    Date now = ParseDate("03/05/2025 14:00:00"); // a Wednesday
};

TEST_F(LocalPlatformTest, KnowsThePlayerAgain) {
    auto guest = PlayerId();
    Restart();
    // The session doesn't survive a restart, but the guest's identity does: signing in anonymously
    // again gives the same id.
    EXPECT_FALSE(Platform::Get().accounts->IsSignedIn());
    Await(Platform::Get().accounts->SignInAnonymously());
    EXPECT_EQ(PlayerId(), guest);

    auto& games = *Platform::Get().platformGames;
    EXPECT_FALSE(Await(games.Authenticate()));
    EXPECT_TRUE(Await(games.AuthenticateManually()));
    auto code = Await(games.RequestServerCode(true));
    // The code is valid, but no player is linked to it yet, and false forbids making a new one.
    // Linking it to the guest is what lets the sign-in at the end find him.
    EXPECT_EQ(FailureOf(Platform::Get().accounts->SignInWithPlatformGames(code, false)), ServiceFailure::NotFound);
    Await(Platform::Get().accounts->LinkPlatformGames(code));

    LocalNetwork::MoveToOtherDevice();
    Restart();
    Await(Platform::Get().accounts->SignInAnonymously());
    // Another device knows nothing of the guest, so the anonymous sign-in makes a second player.
    // The code already belongs to the first, hence AlreadyLinked.
    EXPECT_NE(PlayerId(), guest);
    EXPECT_EQ(FailureOf(Platform::Get().accounts->LinkPlatformGames(code)), ServiceFailure::AlreadyLinked);
    EXPECT_FALSE(Await(Platform::Get().platformGames->Authenticate()));
    EXPECT_TRUE(Await(Platform::Get().platformGames->AuthenticateManually()));
    // The second player has to sign out before the linked one can come back through the platform's
    // games account.
    Platform::Get().accounts->SignOut();
    Await(Platform::Get().accounts->SignInWithPlatformGames(
        Await(Platform::Get().platformGames->RequestServerCode(true)), true));
    EXPECT_EQ(PlayerId(), guest);
}

TEST_F(LocalPlatformTest, NamesPlayers) {
    auto& accounts = *Platform::Get().accounts;
    // The service appends # and digits to the chosen name, which is why a name that itself
    // contains # is refused. The refusal leaves the earlier name in place.
    EXPECT_TRUE(std::regex_match(Await(accounts.SetPlayerName("Gelio")), std::regex("Gelio#[0-9]+")));
    EXPECT_EQ(FailureOf(accounts.SetPlayerName("a#b")), ServiceFailure::Refused);
    EXPECT_TRUE(accounts.PlayerName().starts_with("Gelio#"));
    EXPECT_EQ(Await(accounts.SetPlayerName("")), "");
}

TEST_F(LocalPlatformTest, FailsAsItIsTold) {
    auto& platform = Platform::Get();
    struct Listener : Referable {
        std::vector<std::string> heard;
    } listener;
    platform.accounts->OnExpired.Add(&listener, [&] { listener.heard.push_back("expired"); });
    platform.accounts->OnSignInFailed.Add(&listener, [&](std::string what) { listener.heard.push_back(what); });

    // The fault applies to this one kind of request, so the save further down still succeeds. The
    // delay is measured on the simulated clock in steps of 0.1, hence the tolerance of 0.2.
    LocalNetwork::faults[Request::LoadCloud] = {.delay = 3, .failure = ServiceFailure::Refused};
    double start = Clock::unscaledTime;
    EXPECT_EQ(FailureOf(platform.cloudSave->Load({"key"})), ServiceFailure::Refused);
    EXPECT_NEAR(Clock::unscaledTime - start, 3, 0.2);
    EXPECT_EQ(FailureOf(platform.cloudSave->Save({{"key", "value"}})), std::nullopt);

    static_cast<LocalAccounts&>(*platform.accounts).Expire();
    EXPECT_FALSE(platform.accounts->IsAuthorized());
    // An expired session counts as not signed in for other services too, although the network is
    // fine.
    EXPECT_EQ(FailureOf(platform.cloudSave->Save({{"key", "value"}})), ServiceFailure::NotSignedIn);

    LocalNetwork::offline = true;
    EXPECT_FALSE(Await(platform.onlineServices->IsInternetReachable()));
    EXPECT_EQ(FailureOf(platform.onlineServices->Initialize("production")), ServiceFailure::NoConnection);
    EXPECT_EQ(platform.onlineServices->State(), ServicesState::Uninitialized);
    EXPECT_EQ(FailureOf(platform.accounts->SignInAnonymously()), ServiceFailure::NoConnection);
    // The comparison is exact: the refused load and the rejected save must not reach the sign-in
    // listeners, and each event is heard once.
    EXPECT_EQ(listener.heard, (std::vector<std::string>{"expired", "no internet connection"}));

    LocalNetwork::Repair();
    Await(platform.accounts->SignInAnonymously());
    EXPECT_TRUE(platform.accounts->IsAuthorized());
}

TEST_F(LocalPlatformTest, SavesToTheCloud) {
    auto& cloud = *Platform::Get().cloudSave;
    EXPECT_TRUE(Await(cloud.Load({"CloudGameSave"})).empty());
    // The clock at the first save. Overwriting the key two hours later must move only its modified
    // time, from 14:00 to 16:00.
    auto created = now;
    Await(cloud.Save({{"CloudGameSave", "{\"a\":1}"}, {"CloudCharacterSave", ""}}));
    now += 2h;
    Await(cloud.Save({{"CloudGameSave", "{}"}}));

    auto items = Await(cloud.Load({"CloudGameSave", "CloudCharacterSave", "other"}));
    // A key saved with an empty value still exists and is returned, while the unknown key is left
    // out without a failure. The second save, which names one key, has not removed the other.
    EXPECT_EQ(items.size(), 2u);
    EXPECT_EQ(items["CloudGameSave"].value, "{}");
    EXPECT_EQ(items["CloudGameSave"].created, created);
    EXPECT_EQ(items["CloudGameSave"].modified, now);
    Await(cloud.Delete("CloudGameSave"));
    EXPECT_EQ(Await(cloud.Load({"CloudGameSave", "CloudCharacterSave"})).size(), 1u);
}

TEST_F(LocalPlatformTest, KeepsTheFetchedConfiguration) {
    EXPECT_FALSE(Platform::Get().remoteConfiguration->GetBool("daily_run_enabled"));
    Await(Platform::Get().remoteConfiguration->Fetch({}, {}));
    // Nothing is fetched after this restart, so the flags below can only come from what the
    // earlier fetch stored.
    Restart();
    auto& configuration = *Platform::Get().remoteConfiguration;
    for (auto* flag : {"pvp_endpoint_enable", "gift_tool_enabled", "daily_run_enabled"})
        EXPECT_TRUE(configuration.GetBool(flag)) << flag;
    EXPECT_EQ(configuration.GetFloat("network_retry_time", 90), 90);
}

TEST_F(LocalPlatformTest, AnswersServerFunctions) {
    auto& backend = *Platform::Get().backend;
    EXPECT_EQ(Await(backend.Call("GetDate", {})), Json({{"dateTime", "03/05/2025 14:00:00"}}));
    EXPECT_EQ(FailureOf(backend.Call("Unknown", {})), ServiceFailure::NotFound);

    Json gift{{"giftID", "1"}, {"rewardType", "coin"}};
    LocalBackend::SendGift(PlayerId(), gift);
    EXPECT_EQ(Await(backend.Call("ClaimGifts", {{"userId", PlayerId()}})), Json::array({gift}));
    // Claiming hands a gift out once; a second claim gets an empty array, not a failure.
    EXPECT_EQ(Await(backend.Call("ClaimGifts", {{"userId", PlayerId()}})), Json::array());

    // Only the rival has an arena save. The stranger is left out of the answer, and the rival's
    // stored text comes back as parsed JSON.
    auto rival = LocalAccounts::AddPlayer("Rival"), stranger = LocalAccounts::AddPlayer();
    LocalCloudSave::Write(rival, "CloudSaveArenaInventories_V2", R"({"arenaRoundMementos":[]})");
    EXPECT_EQ(Await(backend.Call("GetArenaOpponentsByPlayerID", {{"playersIds", rival + "," + stranger}})),
              Json({{rival, {{"arenaRoundMementos", Json::array()}}}}));
    EXPECT_EQ(Await(backend.Call("GetArenaOpponentsByPlayerID", {{"playersIds", ""}})), Json::object());
}

TEST_F(LocalPlatformTest, GivesEveryDayItsSeed) {
    auto seed = Await(Platform::Get().backend->DailySeed());
    // 14:00 plus 9 hours is 23:00 on the same day; one hour more is midnight, where the next seed
    // begins.
    now += 9h;
    EXPECT_EQ(Await(Platform::Get().backend->DailySeed()), seed);
    now += 1h;
    EXPECT_NE(Await(Platform::Get().backend->DailySeed()), seed);
}

TEST_F(LocalPlatformTest, RanksTheFastestOfTheDay) {
    const std::string board = "daily_run_leaderboard";
    auto& leaderboards = *Platform::Get().leaderboards;
    EXPECT_EQ(FailureOf(leaderboards.OwnEntry(board)), ServiceFailure::NotFound);
    LocalLeaderboards::Add(board, LocalAccounts::AddPlayer("Rival"), 5000);
    // Ranks count from 0 and the lowest score leads. 6000.5 stands behind the rival's 5000 at rank
    // 1, 4000.5 passes him to rank 0, and the slower 9000 leaves the best score as it is.
    EXPECT_EQ(Await(leaderboards.AddScore(board, 6000.5)).rank, 1);
    EXPECT_EQ(Await(leaderboards.AddScore(board, 4000.5)).rank, 0);
    EXPECT_EQ(Await(leaderboards.AddScore(board, 9000)).score, 4000.5);
    auto top = Await(leaderboards.TopScores(board, 25));
    ASSERT_EQ(top.size(), 2u);
    EXPECT_TRUE(top[1].playerName.starts_with("Rival#"));

    now += 10h; // midnight
    EXPECT_TRUE(Await(leaderboards.TopScores(board, 25)).empty());
}

TEST_F(LocalPlatformTest, AddsUpTheScoresOfTheArenaWeek) {
    const std::string board = "arena_weekly_reset";
    auto& leaderboards = *Platform::Get().leaderboards;
    // Thirty players with 10, 20 and so on up to 300, so that rank and neighbours can be worked
    // out by hand.
    for (int elo = 10; elo <= 300; elo += 10) LocalLeaderboards::Add(board, LocalAccounts::AddPlayer(), elo);
    EXPECT_FALSE(Await(leaderboards.AddScore(board, 10)).metadata);
    // Scores add up on this board: 10 + 145 = 155. The fifteen players from 160 to 300 stand
    // above, which gives rank 15 counted from 0.
    auto own = Await(leaderboards.AddScore(board, 145, R"({"fc":"BARD"})"));
    EXPECT_EQ(own.score, 155);
    EXPECT_EQ(own.rank, 15);
    EXPECT_EQ(own.metadata, R"({"fc":"BARD"})");
    // Two entries on either side of the player, with his own in the middle, from the highest score
    // to the lowest.
    auto near = Await(leaderboards.AroundPlayer(board, 2));
    std::vector<double> scores;
    for (auto& entry : near) scores.push_back(entry.score);
    EXPECT_EQ(scores, (std::vector<double>{170, 160, 155, 150, 140}));

    auto versions = Await(leaderboards.Versions(board));
    EXPECT_EQ(versions.nextReset, ParseDate("03/10/2025 00:00:00")); // Monday
    // The reset takes effect at the very moment of nextReset: the version has a new id and the
    // player's entry is gone.
    now = versions.nextReset;
    EXPECT_NE(Await(leaderboards.Versions(board)).currentId, versions.currentId);
    EXPECT_EQ(FailureOf(leaderboards.OwnEntry(board)), ServiceFailure::NotFound);
}

TEST_F(LocalPlatformTest, KeepsNotificationsUntilTheirTime) {
    auto& notifications = static_cast<LocalNotifications&>(*Platform::Get().notifications);
    notifications.Schedule({.id = 1, .title = "Reward", .time = now + 1h});
    notifications.Schedule({.id = 2, .time = now + 2h});
    notifications.Schedule({.id = 3, .time = now + 3h});
    notifications.Cancel(2);
    EXPECT_EQ(notifications.Scheduled().size(), 2u);
    EXPECT_EQ(notifications.Scheduled()[0].title, "Reward");
    // Now equals the first notification's time exactly, and that already counts as delivered. Only
    // the third is left, since the second was cancelled.
    now += 1h;
    EXPECT_EQ(notifications.Scheduled().size(), 1u);
}

TEST_F(LocalPlatformTest, TellsWhatHappenedBeforeACrash) {
    // Built before the fork, so parent and child agree on the folder, and the process id keeps
    // parallel runs apart.
    auto folder = std::filesystem::temp_directory_path() / ("crash-" + std::to_string(getpid()));
    // The crash has to happen in a process of its own, or it would end the test run. The child
    // never returns from this branch, so it can't go on running tests as a second copy.
    pid_t child = fork();
    if (child == 0) {
        Preferences::Open(folder);
        Restart();
        Await(Platform::Get().crashReports->Initialize());
        Platform::Get().crashReports->SetKey("Zone", "Swamp");
        Log::Warning("something odd");
        std::abort();
    }
    int status = 0;
    waitpid(child, &status, 0);
    // The child must still die of SIGABRT: writing the report may not turn the crash into an
    // ordinary exit.
    EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGABRT);
    std::ifstream file(folder / "crash-reports.txt");
    std::string report(std::istreambuf_iterator<char>(file), {});
    size_t line = report.find(" something odd\n"), crash = report.find("CRASH: Aborted\n");
    EXPECT_TRUE(line < crash && crash < report.find("    Zone = Swamp\n")) << report;
    std::filesystem::remove_all(folder);
}

} // namespace
