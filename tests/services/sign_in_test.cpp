/*
 * Runs the sign-in on the local platform with only the three managers it needs, stepping frames by
 * hand until their tasks are done. Calling Start again within a test acts as the next start of the
 * game: the managers are new, while Preferences and LocalNetwork keep what they hold. The tests
 * make single requests slow or failing through LocalNetwork::faults, and compare the player's id
 * before and after.
 */
#include "services/authorization_manager.h"

#include "engine/frame.h"
#include "engine/storage/preferences.h"
#include "platform/local/local_accounts.h"
#include "platform/local/local_network.h"
#include "platform/platform.h"
#include "services/network_manager.h"
#include "services/online_services_manager.h"

namespace {

class SignInTest : public testing::Test {
protected:
    // Opened once for each test and not in Start, so that the id stored by one start is there for
    // the next.
    SignInTest() { Preferences::Open({}); }
    ~SignInTest() override {
        // The faults are static and would otherwise reach into the next test.
        LocalNetwork::Repair();
        Frame::End();
    }

    // Answers how long the start took with it, or nothing when it failed.
    std::optional<float> Start() {
        // The former start ends before the platform is replaced. After this the old manager must
        // not be used; the pointer is set again below.
        Frame::End();
        Platform::Use(Platform::Local());
        auto& game = *Object::Create("Game");
        game.Add<NetworkManager>().CheckNetworkReachability();
        auto& services = game.Add<OnlineServicesManager>();
        manager = &game.Add<AuthorizationManager>();
        double start = Clock::time;
        // The services come first, and when they fail the sign-in is not even tried. A sign-in
        // that finds no connection does not make the start fail, so an answer from Start does not
        // mean that somebody is authorized.
        bool good = Await(services.Setup()) && Await(manager->Setup());
        return good ? std::optional(float(Clock::time - start)) : std::nullopt;
    }
    // Steps a frame of a tenth of a second until the task is done, and turns an exception into
    // false. Durations measured around it are therefore game time, not real time.
    static bool Await(Task<> task) {
        try {
            while (!task.Step()) Frame::Step(0.1f);
            return true;
        } catch (const std::exception&) {
            return false;
        }
    }
    static void Run(float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) Frame::Step(0.1f);
    }
    static std::string SignInId() { return Preferences::GetText("SignInID"); }

    AuthorizationManager* manager = nullptr;
};

TEST_F(SignInTest, EveryoneBeginsAsAGuest) {
    ASSERT_TRUE(Start());
    EXPECT_TRUE(AuthorizationManager::IsAuthorized() && AuthorizationManager::IsGuest());
    EXPECT_EQ(SignInId(), AuthorizationManager::PlayerId());
    EXPECT_EQ(Preferences::GetInt("HasToCheckPendingStateConflicts"), 1) << "nobody has looked at the records yet";

    // Marked as checked by hand: a second start with the same account must leave the 0 alone, as
    // only a change of account calls for a new look.
    Preferences::SetInt("HasToCheckPendingStateConflicts", 0);
    ASSERT_TRUE(Start());
    EXPECT_EQ(Preferences::GetInt("HasToCheckPendingStateConflicts"), 0) << "the same account as last time";
}

TEST_F(SignInTest, AGuestWhoSignsInKeepsTheAccountOnEveryDevice) {
    ASSERT_TRUE(Start());
    auto player = AuthorizationManager::PlayerId();
    ASSERT_TRUE(Await(manager->AuthorizationHandler().ManualTrySignIn()));
    EXPECT_EQ(AuthorizationManager::PlayerId(), player);
    EXPECT_FALSE(AuthorizationManager::IsGuest());

    // The other device begins with a guest of its own. Only signing in leads back to the linked
    // account, and the start after that gets there without being asked.
    LocalNetwork::MoveToOtherDevice();
    ASSERT_TRUE(Start());
    EXPECT_NE(AuthorizationManager::PlayerId(), player);
    ASSERT_TRUE(Await(manager->AuthorizationHandler().ManualTrySignIn()));
    EXPECT_EQ(AuthorizationManager::PlayerId(), player);

    ASSERT_TRUE(Start());
    EXPECT_EQ(AuthorizationManager::PlayerId(), player);
    EXPECT_FALSE(AuthorizationManager::IsGuest()) << "signed in by itself from now on";
}

TEST_F(SignInTest, ASlowGamesServiceDelaysNobodyAndStillLeadsToItsAccount) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Await(manager->AuthorizationHandler().ManualTrySignIn()));
    auto linked = AuthorizationManager::PlayerId();
    LocalNetwork::MoveToOtherDevice();
    // Goes to the games service directly, past the manager, so that the game still has its new
    // guest while the service already knows the player.
    auto manually = Platform::Get().platformGames->AuthenticateManually();
    while (!manually.Step()) Frame::Step(0.1f);

    LocalNetwork::faults[Request::AuthenticatePlatformGames].delay = 4;
    auto seconds = Start();
    ASSERT_TRUE(seconds);
    // The answer takes 4 seconds, but the start waits only about 3 and goes on with another
    // account. The linked one takes over when the late answer comes, which Run(10) leaves time
    // for.
    EXPECT_NEAR(*seconds, 3, 0.3f);
    EXPECT_NE(AuthorizationManager::PlayerId(), linked);
    Run(10);
    EXPECT_EQ(AuthorizationManager::PlayerId(), linked);
    EXPECT_TRUE(AuthorizationManager::IsAccountChecked());
}

TEST_F(SignInTest, WithoutServicesTheGameGoesOn) {
    LocalNetwork::faults[Request::StartServices].failure = ServiceFailure::NotAvailable;
    EXPECT_FALSE(Start());
    EXPECT_FALSE(AuthorizationManager::IsInitialized());

    LocalNetwork::Repair();
    ASSERT_TRUE(Start());
    auto player = SignInId();
    LocalNetwork::faults[Request::SignIn].failure = ServiceFailure::NoConnection;
    ASSERT_TRUE(Start());
    EXPECT_FALSE(AuthorizationManager::IsAuthorized());
    // The stored id has to outlast a start without a sign-in, or the guest's account could not be
    // found again later.
    EXPECT_EQ(SignInId(), player) << "nobody else has signed in";
}

TEST_F(SignInTest, AFailedSignInLeavesTheGuestTheAccount) {
    ASSERT_TRUE(Start());
    auto player = AuthorizationManager::PlayerId();
    LocalNetwork::faults[Request::SignIn].failure = ServiceFailure::Refused;
    // A refused sign-in does not end the task with an exception, so Await is true here. Whether it
    // worked shows only in IsAuthorized.
    ASSERT_TRUE(Await(manager->AuthorizationHandler().ManualTrySignIn()));
    Run(8);
    EXPECT_FALSE(AuthorizationManager::IsAuthorized());
    LocalNetwork::Repair();
    // Nobody calls the sign-in again; it has to be repeated by itself within these 15 seconds and
    // lead to the same id.
    Run(15);
    EXPECT_TRUE(AuthorizationManager::IsAuthorized());
    EXPECT_EQ(AuthorizationManager::PlayerId(), player);
}

TEST_F(SignInTest, ARegainedConnectionSignsIn) {
    LocalNetwork::faults[Request::SignIn].failure = ServiceFailure::NoConnection;
    LocalNetwork::faults[Request::ProbeInternet].failure = ServiceFailure::NoConnection;
    ASSERT_TRUE(Start());
    Run(10);
    EXPECT_FALSE(AuthorizationManager::IsAuthorized() || NetworkManager::HasInternetConnection());
    LocalNetwork::Repair();
    // The longest wait until the connection is tried again. Finding it has to set off the sign-in
    // too, as nothing else here asks for one.
    Run(NetworkManager::RETRY_TIME);
    EXPECT_TRUE(AuthorizationManager::IsAuthorized() && NetworkManager::HasInternetConnection());
}

} // namespace
