// A number that ./bench prints. Each room of the game adds its own in a file beside this one:
//
//     static const Benchmark battles{"battles in a second", "", AtLeast(1000), [] { ... return count; }};
//
// Each is measured in a process of its own. It must get worse when what its name says gets worse: slow that down on
// purpose and look, before you trust it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/set_up_game.h"
#include "engine/script/scripted_player.h"

struct Aim {
    double least = 0, most = 1e30;
};
inline Aim AtMost(double most) { return {.most = most}; }
inline Aim AtLeast(double least) { return {.least = least}; }

struct Benchmark {
    Benchmark(std::string name, std::string unit, Aim aim, std::function<double()> measure);
};

double Now();      // in milliseconds
double WorkTime(); // of the main thread, in milliseconds: what other programs do doesn't count

double HeldMemory(); // by this process, without what it shares with others, in MB

double Middle(std::vector<double> values); // others on this machine disturb single ones
double MiddleTime(int runs, const std::function<void()>& run);

// The game's own start without a window, with somebody who plays it, on a data folder that is gone afterwards.
//
// A frame costs what the processor worked for it, not how long it took: other programs would count as well. Loading is
// spread over frames as in a window.
class RunningGame : public ScriptedPlayer {
public:
    struct Cost {         // of a frame, in milliseconds
        double main, all; // of the thread that the game runs in, and of all of them: most of it fills pixels
    };
    // size: of the window, as a share of the usual one; a small one is quick to draw.
    explicit RunningGame(const std::function<std::string()>& setUp = SetUpGame, float size = 1);
    ~RunningGame() override;

    void RunFrames(int count);
    void RunUntil(const std::function<bool()>& condition); // throws after a minute of the game
    void WaitUntilReady();                                 // until the account is loaded

    std::vector<Cost> Measure(const std::function<void()>& play); // each frame of it

    bool inRealTime = false; // a frame lasts as long as on a screen: for what players wait for

protected:
    void NextFrame() override; // drawn

private:
    std::vector<Cost> costs;
};

double MeanMain(const std::vector<RunningGame::Cost>& costs);
double LongestMain(const std::vector<RunningGame::Cost>& costs);
double TimeOf(const std::vector<RunningGame::Cost>& costs); // on a screen that shows a frame at most each 1/60 s
