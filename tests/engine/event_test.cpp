/*
 * Checks that an event which is changed while it is raised still tells exactly those who listened
 * at the start.
 */
#include "engine/event.h"

#include <gtest/gtest.h>

namespace {

struct Listener : Referable {
    Listener(std::string& heard, char name) : heard(heard), name(name) {}
    void Hear() { heard += name; }
    std::string& heard;
    char name;
};

} // namespace

TEST(EventTest, TellsThoseWhoListenedWhenItBeganWhateverTheyChange) {
    std::string heard;
    Listener a(heard, 'a'), b(heard, 'b'), late(heard, 'l'), changer(heard, 'c');
    Event<> event;
    // Added first, so it removes a and b before their turn; they are still heard in this round,
    // and late only from the next.
    event.Add(&changer, [&] {
        event.Remove(&a, &Listener::Hear);
        event.RemoveAllOf(&b);
        event.Add(&late, &Listener::Hear);
    });
    event.Add(&a, &Listener::Hear);
    event.Add(&b, &Listener::Hear);

    event.Raise();
    EXPECT_EQ(heard, "ab");
    event.RemoveAllOf(&changer);
    event.Raise();
    EXPECT_EQ(heard, "abl");

    // A copy has its own list: a is added to it alone.
    Event<> copy = event;
    copy.Add(&a, &Listener::Hear);
    event.Raise();
    EXPECT_EQ(heard, "abll");
    copy.Raise();
    EXPECT_EQ(heard, "abllla");
}
