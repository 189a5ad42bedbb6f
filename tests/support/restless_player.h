// Somebody who can't keep their fingers still: touches whatever there is, too early, twice, with two
// fingers and at the wrong moment. The same seed does the same again.
//
//     RestlessPlayer player(3);
//     player.Play(5);
//     EXPECT_TRUE(player.FindsSomething()) << player.Story();
//
// What was touched less often attracts more, so that sooner or later every corner is seen.
//
// RESTLESS=7 in the environment lets all of them play twenty times as long, each by another seed, and
// tells at the end which scenes and dialogs they have seen.
#pragma once

#include <deque>
#include <map>

#include "engine/math.h"
#include "engine/object.h"
#include "engine/random.h"

class RestlessPlayer {
public:
    explicit RestlessPlayer(int seed);
    ~RestlessPlayer();

    static int Number(); // RESTLESS, or 0

    std::function<void()> playFrame; // one of the game, as it runs elsewhere

    void Play(float seconds);  // of game time; less when it has quit the game
    bool FindsSomething();     // to touch, within half a minute: the game isn't stuck
    std::string Story() const; // the last things that it did

private:
    struct Thing {
        std::string name;
        vec2 point;               // somewhere on it
        bool isDraggable = false; // perhaps
        bool isOfWorld = false;   // below all of the interface
    };
    std::vector<Thing> Things();
    static bool IsReached(const Thing& thing);
    Thing Something(bool draggable = false);
    void Tap();
    void Drag();
    void Frames(int count);
    void Tell(std::string deed);
    void LookAround();

    SeededRandom random;
    float patience; // how much longer than told
    std::deque<std::string> story;
    std::map<std::string, int> touched;
};
