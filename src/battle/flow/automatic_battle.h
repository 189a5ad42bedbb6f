// Plays a whole battle by itself and without pictures, as fast as it can be worked out: to balance enemies,
// for tests and for measurements. The same battle on the screen ends the same way.
#pragma once

#include <memory>

class EncounterData;
class PlayerState;

struct AutomaticBattle {
    bool ended = false; // false: it took longer than any battle should
    bool won = false;
    int rounds = 0;          // turns of the hero
    float healthLeft = 0;    // of the hero
    float enemiesHealth = 0; // of those that live

    // The game's next one. What a victory brings is handed to the run and saved.
    static AutomaticBattle PlayNext(bool attentive = false);
    // One beside the game's run, by a seed of its own: nothing of it is kept.
    static AutomaticBattle Play(std::shared_ptr<EncounterData> encounter, std::shared_ptr<PlayerState> hero,
                                int runSeed, bool attentive = false);
};
