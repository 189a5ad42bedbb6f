// Counts played time: unscaled game time, so that a pause or a stall isn't play.
#pragma once

#include "engine/date.h"
#include "engine/time.h"

class Stopwatch {
public:
    void Start() {
        if (!started) started = Clock::unscaledTime;
    }
    void Stop() {
        counted = Seconds();
        started.reset();
    }
    void Reset() { *this = {}; } // and stopped
    void Restart() {
        Reset();
        Start();
    }
    bool IsRunning() const { return started.has_value(); }
    TimeSpan Elapsed() const { return TimeSpan(int64_t(Seconds() * 1e7)); }

private:
    double Seconds() const { return counted + (started ? Clock::unscaledTime - *started : 0); }

    double counted = 0;
    std::optional<double> started;
};
