/*
 * Tests the event bus through two listeners that write what they hear into one shared diary, so a
 * single comparison shows who was told, in which order and how often. Each listener can run a
 * callback in the middle of a dispatch, which is how the tests remove, add, destroy or throw while
 * the bus is going through its handlers.
 */
#include <gtest/gtest.h>

#include "core/game_events.h"
#include "engine/memory.h"

namespace {

struct Won : GameEvent {
    int times = 0;
};
struct Lost : GameEvent {};

// Being Referable lets the bus notice that an owner is gone. The callback runs after the diary
// entry, so the entry stays even if the callback throws.
struct Listener : Referable {
    GameEventSystem* bus = nullptr;
    std::vector<std::string>* diary = nullptr;
    std::string name;
    std::function<void()> then;

    Listener(GameEventSystem& bus, std::vector<std::string>& diary, std::string name)
        : bus(&bus), diary(&diary), name(std::move(name)) {}
    void OnWon(const Won& won) {
        diary->push_back(name + std::to_string(won.times));
        if (then) then();
    }
    void OnLost() {
        diary->push_back(name + " lost");
        if (then) then();
    }
};

class GameEventSystemTest : public testing::Test {
protected:
    GameEventSystem bus;
    std::vector<std::string> diary;
    Listener a{bus, diary, "a"}, b{bus, diary, "b"};
    using Lines = std::vector<std::string>;

    // Clears the diary first, so the answer holds the lines of this one dispatch.
    Lines Told(int times = 1) {
        diary.clear();
        bus.Dispatch(Won{.times = times});
        return diary;
    }
};

TEST_F(GameEventSystemTest, TellsHandlersInTheirOrderAsOftenAsTheyRegistered) {
    EXPECT_FALSE(bus.Dispatch(Won{}));
    bus.AddEventListener(&a, &Listener::OnWon);
    bus.AddEventListener(&b, &Listener::OnWon);
    bus.AddEventListener(&a, &Listener::OnWon);
    EXPECT_EQ(Told(5), (Lines{"a5", "b5", "a5"}));
    bus.RemoveEventListener(&a, &Listener::OnWon);
    bus.RemoveEventListener(&a, &Listener::OnWon); // marks the same registration again
    // The first registration of a went, and the one behind b stayed.
    EXPECT_EQ(Told(), (Lines{"b1", "a1"}));
}

TEST_F(GameEventSystemTest, AHandlerRemovedDuringADispatchStillHearsThatOne) {
    bus.AddEventListener(&a, &Listener::OnWon);
    bus.AddEventListener(&b, &Listener::OnWon);
    a.then = [&] { bus.RemoveEventListener(&b, &Listener::OnWon); };
    EXPECT_EQ(Told(), (Lines{"a1", "b1"}));
    EXPECT_EQ(Told(), (Lines{"a1"}));
}

TEST_F(GameEventSystemTest, DropsOnlyWhenTheOutermostDispatchHasEnded) {
    bus.AddEventListener(&a, &Listener::OnWon);
    bus.AddEventListener(&b, &Listener::OnWon);
    // The handler takes no argument from which the event type could be deduced, so it is named
    // here.
    bus.AddEventListener<Lost>(&a, &Listener::OnLost);
    a.then = [&] {
        a.then = [&] { bus.RemoveEventListener(&b, &Listener::OnWon); };
        // b is removed inside this inner dispatch. If the bus dropped it when the inner one ends,
        // the outer one would no longer reach b.
        bus.Dispatch(Lost{});
        a.then = nullptr;
    };
    EXPECT_EQ(Told(), (Lines{"a1", "a lost", "b1"}));
    EXPECT_EQ(Told(), (Lines{"a1"}));
}

TEST_F(GameEventSystemTest, SurvivesDeadOwnersClearingNewcomersAndErrors) {
    bus.AddEventListener(&a, &Listener::OnWon);
    auto gone = std::make_unique<Listener>(bus, diary, "gone");
    bus.AddEventListener(gone.get(), &Listener::OnWon);
    a.then = [&] {
        gone = nullptr;
        bus.AddEventListener(&b, &Listener::OnWon);
    };
    // The listener destroyed on the way isn't called any more, and the one added on the way waits
    // for the next dispatch.
    EXPECT_EQ(Told(), (Lines{"a1"}));
    a.then = [] { throw std::runtime_error("no"); };
    EXPECT_THROW(bus.Dispatch(Won{}), std::runtime_error);
    // Shows that the throw left the bus in order: if it still believed a dispatch to be running, a
    // would never be dropped and would appear in the last line.
    a.then = [&] { bus.RemoveEventListener(&a, &Listener::OnWon); };
    Told();
    a.then = [&] { bus.Clear(); };
    EXPECT_EQ(Told(), (Lines{"b1"}));
}

// As dialogs do that are opened again and again: nobody has to tell this event, or to remove anything.
TEST_F(GameEventSystemTest, KeepsNothingOfThoseWhoAreGone) {
    auto before = Memory::InUse();
    for (int i = 0; i < 1000; i++) {
        Listener gone(bus, diary, "gone");
        bus.AddEventListener(&gone, &Listener::OnWon);
    }
    // Leaves 10 for each of 1000 listeners, too little to keep an entry for each.
    EXPECT_LT(Memory::InUse(), before + 10'000);
}

} // namespace
