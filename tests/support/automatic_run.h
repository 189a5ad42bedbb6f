// Plays whole runs by itself and without drawing anything, by the rules and dialogs of the game: to balance it, and
// to see that every run ends.
#pragma once

#include <functional>
#include <string>
#include <vector>

enum class EnemyType;
class EncounterData;
class PlayerState;
enum class PlayerClass;

struct AutomaticRun {
    enum class Player {
        Careful, // rests when it is time, keeps the better cards, pays for what is worth it
        Careless // takes whatever comes
    };

    bool ended = false; // false: it took more steps than any run should
    bool won = false;
    int mapLevel = 0; // reached, 0 the first one; of a climb all floors that were climbed
    int battles = 0, turns = 0;
    std::string fellTo; // the enemies, or the dialog

    struct Fight {
        std::string against;
        EnemyType foes; // the strongest of them
        int turns;
        float cost; // share of the whole health
        bool lost;
    };
    std::vector<Fight> fights;

    // Sees every battle before it begins.
    using Witness = std::function<void(const PlayerState& hero, const EncounterData& encounter)>;

    // By a new hero from the Basin, with all that the account has bought for it. The game has to be ready; its scene is
    // left as it is.
    static AutomaticRun Play(const std::string& zone, PlayerClass heroClass, const std::string& seed, Player player,
                             Witness beforeBattle = {});

    // Up the clock by the youngest champion. From the top of the hardest tower he goes on until he falls.
    static AutomaticRun Climb(const std::string& zone, Player player);
};
