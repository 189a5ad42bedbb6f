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

    // One of the run in progress: what it costs and brings is the hero's, and saved.
    static AutomaticBattle PlayForRewards(std::shared_ptr<EncounterData> encounter, bool attentive);
    // The run's chance starts anew from runSeed. The hero given here isn't changed.
    static AutomaticBattle Play(std::shared_ptr<EncounterData> encounter, std::shared_ptr<PlayerState> hero,
                                int runSeed, bool attentive = false);

private:
    static AutomaticBattle Play(bool forRewards, bool attentive);
};
