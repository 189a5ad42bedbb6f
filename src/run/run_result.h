// What a run was worth when it ended: worked out and paid at once, so that its tally only has to show it.
#pragma once

#include <optional>

#include "engine/date.h"
#include "engine/definition.h"

class Modifier;
class PlayerState;
class PlayerStateData;
class ResourceDefinition;
class TownHallZoneUnlockScriptable;
struct HeroState;

struct RunResult {
    bool won = false;
    bool paysNothing = false;        // the first lesson pays once, and so does a road by a seed that is lost
    bool wasLostBefore = false;      // this road
    float coins = 0, extraCoins = 0; // the run's gold and the worth of its curses; a share on top

    struct Gathered {
        Shared<ResourceDefinition> resource;
        float amount, extra; // extra: a share on top
    };
    std::vector<Gathered> gathered;

    struct Curse {
        Shared<Modifier> curse;
        float gold;
    };
    std::vector<Curse> curses; // of a climb: each that was carried is worth something

    std::vector<Shared<TownHallZoneUnlockScriptable>> ways; // which the town hall offers from now on

    // Of a run by a seed.
    TimeSpan time{};
    std::optional<TimeSpan> bestTime; // of all that ended, this one included; none before there was one to compare with
    bool isRecord = false;
    bool wasWonBefore = false; // a day's seed pays once

    // A riddle, or the first lesson learned again: it pays nothing, and no quest hears of what is done there.
    static bool IsForNothing(const HeroState& hero);

    // What is kept of a run by a seed that was won: every save writes all of them.
    static std::shared_ptr<PlayerStateData> ForItsTime(const PlayerStateData& hero);

    // Pays the account for the run of this hero, who hands over what he has gathered, and keeps its time.
    static RunResult Settle(PlayerState& hero, bool won);
};
