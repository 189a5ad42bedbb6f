/*
 * Checks that the clock takes its time from the first server that knows one, and what it does with
 * servers that fail, know nothing or are slow. MakeClock builds a clock from a list of answers,
 * and Update steps frames until its query is done.
 */
#include "services/time_utils.h"

#include "engine/frame.h"
#include "platform/local/local_network.h"
#include "platform/platform.h"
#include "services/time_servers.h"

namespace {

const Date serverTime = ParseDate("03/05/2025 14:00:00");

class Server : public ITimeServer {
public:
    enum Answer { Time, Nothing, Failure };
    explicit Server(Answer answer) : answer(answer) {}
    Task<Date> GetUtcTimeAsync() override {
        // Answers a frame later, so the clock has to wait for a task that is not done at its first
        // step.
        co_await NextFrame();
        if (answer == Failure) throw std::runtime_error("no time today");
        // An empty Date means that the server has no time, and the clock must pass it over just
        // like an exception.
        co_return answer == Time ? serverTime : Date();
    }

private:
    Answer answer;
};

TimeUtils MakeClock(std::initializer_list<Server::Answer> answers) {
    std::vector<std::unique_ptr<ITimeServer>> servers;
    for (auto answer : answers) servers.push_back(std::make_unique<Server>(answer));
    return TimeUtils(std::move(servers));
}

void Update(TimeUtils& clock) {
    auto update = clock.UpdateTimeServerAsync();
    while (!update.Step()) Frame::Step(0.1f);
}

TEST(TimeUtilsTest, TakesTheFirstTimeThatSomebodyKnows) {
    auto clock = MakeClock({Server::Failure, Server::Nothing, Server::Time});
    EXPECT_FALSE(clock.IsSynced());
    // Before the first update the time is an empty Date; IsSynced tells whether it can be used.
    EXPECT_EQ(clock.UtcNowServer(), Date());
    Update(clock);
    EXPECT_TRUE(clock.IsSynced());
    EXPECT_EQ(clock.UtcNowServer(), serverTime);
    EXPECT_EQ(clock.FakeUtcNowServer(), serverTime);
    Frame::End();
}

TEST(TimeUtilsTest, WaitsForNoSlowServer) {
    Platform::Use(Platform::Local());
    LocalNetwork::faults[Request::CallFunction].delay = 60;
    std::vector<std::unique_ptr<ITimeServer>> servers;
    servers.push_back(std::make_unique<ServicesTimeServer>());
    servers.push_back(std::make_unique<LocalUTCNow>());
    TimeUtils clock(std::move(servers));
    double start = Clock::unscaledTime;
    Update(clock);
    EXPECT_TRUE(clock.IsSynced());
    // The first server would need 60 seconds. The clock gives it up, so that the whole update
    // takes about 4, and is synced all the same.
    EXPECT_NEAR(Clock::unscaledTime - start, 4, 0.5);
    LocalNetwork::Repair();
    Frame::End();
}

TEST(TimeUtilsTest, StaysWithoutTimeWhenNobodyKnows) {
    auto clock = MakeClock({Server::Failure, Server::Nothing});
    // Running out of servers is no error: the update ends without an exception and the clock stays
    // as it was.
    Update(clock);
    EXPECT_FALSE(clock.IsSynced());
    Frame::End();
}

} // namespace
