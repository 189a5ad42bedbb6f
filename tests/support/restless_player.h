// Somebody who can't keep their fingers still: touches whatever there is, too early, twice, with two
// fingers and at the wrong moment. The same seed does the same again.
//
//     RestlessPlayer player(3);
//     player.Play(5);
//     EXPECT_TRUE(player.FindsSomething()) << player.Story();
//
// RESTLESS=7 in the environment lets all of them play twenty times as long, each by another seed.
#pragma once

#include <deque>

#include "engine/math.h"
#include "engine/object.h"
#include "engine/random.h"

class RestlessPlayer {
public:
    explicit RestlessPlayer(int seed);

    void Play(float seconds);  // of game time; less when it has quit the game
    bool FindsSomething();     // to touch, within half a minute: the game isn't stuck
    std::string Story() const; // the last things that it did

private:
    struct Thing {
        std::string name;
        vec2 point; // somewhere on it
    };
    std::vector<Thing> Things();
    Thing Something();
    void Tap();
    void Drag();
    void Frames(int count);
    void Tell(std::string deed);

    SeededRandom random;
    float patience = 1;
    std::deque<std::string> story;
};
