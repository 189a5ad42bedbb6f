// Plays a whole battle by itself and without pictures, as fast as it can be worked out: to balance enemies,
// for tests and for measurements. The same battle on the screen ends the same way.
#pragma once

#include <memory>

class EncounterData;
class PlayerState;
class Run;

struct AutomaticBattle {
    bool ended = false; // false: it took longer than any battle should
    bool won = false;
    int rounds = 0;          // turns of the hero
    float healthLeft = 0;    // of the hero
    float enemiesHealth = 0; // of those that live

    // The run's next one. What it brings is handed to the game's run and saved; other runs stay as they were.
    static AutomaticBattle Play(Run& run, bool attentive = false);
    // One beside the game's run, by a seed of its own.
    static AutomaticBattle Play(std::shared_ptr<EncounterData> encounter, std::shared_ptr<PlayerState> hero,
                                int runSeed, bool attentive = false);
};
