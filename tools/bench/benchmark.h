// A number that ./bench prints. Each subsystem adds its own in a file beside this one:
//
//     static const Benchmark battles{"battles in a second", "", AtLeast(1000), [] { ... return count; }};
#pragma once

#include <functional>
#include <string>
#include <vector>

struct Aim {
    double least = 0, most = 1e30;
};
inline Aim AtMost(double most) { return {.most = most}; }
inline Aim AtLeast(double least) { return {.least = least}; }

struct Benchmark {
    Benchmark(std::string name, std::string unit, Aim aim, std::function<double()> measure);
};

double Now();      // in milliseconds
double WorkTime(); // of the main thread, in milliseconds: other programs don't make a single frame longer

extern bool withoutGraphicsCard; // all is worked out as ever, and then not drawn

// The game's own start without a window, on a data folder that is gone afterwards.
class RunningGame {
public:
    RunningGame();
    ~RunningGame();
    void RunFrames(int count); // drawn
};

double Middle(std::vector<double> values); // others on this machine disturb single ones
double MiddleTime(int runs, const std::function<void()>& run);
