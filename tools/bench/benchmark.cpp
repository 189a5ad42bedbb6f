#include "benchmark.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>

#include <unistd.h>

#include "core/game.h"
#include "engine/app.h"
#include "engine/draw/draw_frame.h"
#include "engine/scenes.h"

namespace {

struct Entry {
    std::string name, unit;
    Aim aim;
    std::function<double()> measure;
};
std::vector<Entry>& Entries() {
    static std::vector<Entry> entries;
    return entries;
}

// Of this process alone: two measurements may run side by side.
const auto data = std::filesystem::temp_directory_path() / ("gelmark_bench_" + std::to_string(getpid()));

} // namespace

Benchmark::Benchmark(std::string name, std::string unit, Aim aim, std::function<double()> measure) {
    Entries().push_back({std::move(name), std::move(unit), aim, std::move(measure)});
}

double Now() {
    auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(now).count();
}

double WorkTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

double Middle(std::vector<double> values) {
    auto middle = values.begin() + long(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

double MiddleTime(int runs, const std::function<void()>& run) {
    std::vector<double> times;
    for (int i = 0; i < runs; i++) {
        double start = Now();
        run();
        times.push_back(Now() - start);
    }
    return Middle(times);
}

RunningGame::RunningGame() {
    App::Options options;
    options.data = data;
    options.headless = true;
    App::Open(options, SetUpGame);
}
RunningGame::~RunningGame() {
    App::Close();
    std::filesystem::remove_all(data);
}
void RunningGame::RunFrames(int count) {
    for (int i = 0; i < count; i++) {
        App::RunFrame();
        DrawFrame();
    }
}

// What a player waits for: everything until the first picture of the first scene is on the screen.
static int ShowFirstFrame() {
    RunningGame game;
    while (Scenes::Active().name.empty()) App::RunFrame();
    game.RunFrames(1);
    std::_Exit(0);
}

// Measures everything, or what has one of the arguments in its name. Fails when an aim is missed.
int main(int count, char** words) {
    if (count == 2 && words[1] == std::string("--first-frame")) return ShowFirstFrame();
    bool good = true;
    for (auto& entry : Entries()) {
        auto wanted = [&](const char* word) { return entry.name.find(word) != std::string::npos; };
        if (count > 1 && std::none_of(words + 1, words + count, wanted)) continue;
        double value = entry.measure();
        bool reached = value >= entry.aim.least && value <= entry.aim.most;
        good &= reached;
        std::printf("%-58s %9.2f %s", entry.name.c_str(), value, entry.unit.c_str());
        if (entry.aim.most < 1e30) std::printf("  (aim: at most %g)", entry.aim.most);
        if (entry.aim.least > 0) std::printf("  (aim: at least %g)", entry.aim.least);
        std::printf("%s\n", reached ? "" : "  MISSED");
        std::fflush(stdout);
    }
    return good ? 0 : 1;
}
