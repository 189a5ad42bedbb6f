// What the game asks a server of its own, once that has an address.
#include "core/game_test.h"
#include "engine/input.h"
#include "modes/daily_run_manager.h"
#include "platform/platform.h"
#include "services/network_manager.h"
#include "services/service_settings.h"
#include "support/web_server.h"

namespace {

class OwnServerTest : public GameTest {
protected:
    // The clock source is global, so it is reset here even when a test stops early at a failed
    // assertion.
    ~OwnServerTest() override { Calendar::SetSource(nullptr); }

    static ServiceSettings& Addresses() { return const_cast<ServiceSettings&>(ServiceSettings::Get()); }
    // The addresses are shared settings as well, and would otherwise lead later tests to this
    // server.
    void TearDown() override {
        Addresses().connectivityAddress = Addresses().backendAddress = "";
        GameTest::TearDown();
    }
    // The server answers in real time.
    bool Comes(const std::function<bool()>& condition) {
        // Each round advances the game by 0.1 seconds and sleeps at least a millisecond, so the
        // server gets 5 real seconds or more before this gives up.
        for (int i = 0; i < 5000 && !condition(); i++) {
            Run(0.1f);
            usleep(1000);
        }
        return condition();
    }

    WebServer server;
};

TEST_F(OwnServerTest, TellsWhetherTheInternetCanBeReached) {
    server.answers = {{"/there", Reply("204 No Content", "")}, {"/broken", Reply("503 Service Unavailable", "")}};
    StartGame();
    for (auto [path, reached] : {std::pair{"/broken", false}, {"/there", true}}) {
        // The state must start out as the opposite of the wanted one, or Comes would succeed
        // before the server was asked. So the connection counts as present at first, is lost
        // through the 503 and returns with the 204.
        ASSERT_NE(NetworkManager::HasInternetConnection(), reached);
        Addresses().connectivityAddress = server.base + path;
        EXPECT_TRUE(Comes([wanted = reached] { return NetworkManager::HasInternetConnection() == wanted; })) << path;
    }
}

TEST_F(OwnServerTest, GivesTheSeedOfTheDayToWhoIsSignedIn) {
    server.answers = {{"/random/seed", Reply("200 OK", "quince-sieve\n")},
                      {"/closed/random/seed", Reply("401 Unauthorized", "who are you?")}};
    auto passMidnight = [](const std::string& address) {
        Addresses().backendAddress = address;
        // The capture is evaluated once, so the clock stands still a day ahead. Losing and
        // regaining focus then makes the game notice the new day.
        Calendar::SetSource([now = Calendar::UtcNow() + 24h] { return now; });
        Application::ChangeFocus(false);
        Application::ChangeFocus(true);
    };
    StartGame();
    auto& seed = DailyRunManager::Instance()->dailySeed;
    auto local = seed;
    ASSERT_FALSE(local.empty());

    bool refused = false;
    // SetListener returns the previous listener, which is fetched first so that the new one can
    // pass each line on. The new one refers to local variables and must be replaced before they
    // go.
    auto others = Log::SetListener(nullptr);
    Log::SetListener([&](Log::Level level, std::string_view line) {
        refused |= line.find("no new run of the day") != line.npos;
        others(level, line);
    });
    passMidnight(server.base + "/closed");
    EXPECT_TRUE(Comes([&] { return refused; }));
    Log::SetListener(others);
    EXPECT_EQ(seed, local);

    passMidnight(server.base);
    ASSERT_TRUE(Comes([&] { return seed != local; }));
    // The answer is taken as it came, with its line break.
    EXPECT_EQ(seed, "quince-sieve\n");
    EXPECT_THAT(server.requests.back(), testing::StartsWith("GET /random/seed "));
    EXPECT_THAT(server.requests.back(),
                testing::HasSubstr("Authorization: Bearer " + Platform::Get().accounts->AccessToken() + "\r\n"));
}

} // namespace
