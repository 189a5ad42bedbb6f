/*
 * Collects the benchmarks that other files declare, measures each in a forked child and compares
 * the result with its aim. A Benchmark's constructor puts an entry into a shared list before main
 * starts; main picks entries by name, and MeasureApart gets the number back through a pipe.
 * RunningGame is what the measurements work with: it opens the game without a window, notes the
 * cost of each frame it runs, and clears its data folder away when it is destroyed. The remaining
 * functions read clocks and memory or sum up the costs of frames.
 */
#include "benchmark.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <thread>

#include <SDL2/SDL.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/game_manager.h"
#include "engine/app.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/texture.h"
#include "engine/scenes.h"

namespace {

struct Entry {
    std::string name, unit;
    Aim aim;
    std::function<double()> measure;
};
std::vector<Entry>& Entries() {
    // Made on first use, because the Benchmark objects of other files are constructed in no fixed
    // order and may come before a global of this file.
    static std::vector<Entry> entries;
    return entries;
}

double TimeOn(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    // Seconds and nanoseconds both become milliseconds: 2 s and 500,000,000 ns give 2500.
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

std::filesystem::path DataFolder() {
    // The process number keeps the folders of different processes apart. It stays the same within
    // one, so the constructor and destructor of RunningGame mean the same folder.
    return std::filesystem::temp_directory_path() / ("gelmark_bench." + std::to_string(getpid()));
}

// What was measured before must neither warm nor fill the memory of what comes.
std::optional<double> MeasureApart(const Entry& entry) {
    int ends[2];
    if (pipe(ends)) throw std::runtime_error("no pipe");
    auto child = fork();
    if (child == 0) {
        try {
            double value = entry.measure();
            std::cout.flush();
            // _exit skips destructors and exit handlers that the child has inherited from its
            // parent. It doesn't flush streams either, hence the flush before it.
            _exit(write(ends[1], &value, sizeof value) == sizeof value ? 0 : 1);
        } catch (const std::exception& error) {
            // Nothing has been written to the pipe in this case, so the parent reads too little
            // and reports no value.
            std::cerr << entry.name << ": " << error.what() << std::endl;
            _exit(1);
        }
    }
    // The parent must give up its own writing end before it reads. A pipe ends when no writer is
    // left, so with this one open a child that failed would leave the parent waiting for ever.
    close(ends[1]);
    double value = 0;
    bool measured = read(ends[0], &value, sizeof value) == sizeof value;
    close(ends[0]);
    // Clears the ended child out of the process table. Its exit status isn't needed, since the
    // read has already told whether a value came.
    waitpid(child, nullptr, 0);
    return measured ? std::optional(value) : std::nullopt;
}

} // namespace

Benchmark::Benchmark(std::string name, std::string unit, Aim aim, std::function<double()> measure) {
    Entries().push_back({std::move(name), std::move(unit), aim, std::move(measure)});
}

double Now() {
    auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(now).count();
}

double WorkTime() { return TimeOn(CLOCK_THREAD_CPUTIME_ID); }

double HeldMemory() {
    size_t resident = 0, shared = 0; // in pages
    // The first number in the file is the whole size; it is read into resident and overwritten by
    // the second. With 50000 resident and 20000 shared pages of 4096 bytes, 122.88 MB are held.
    std::ifstream("/proc/self/statm") >> resident >> resident >> shared;
    return double(resident - shared) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

double Middle(std::vector<double> values) {
    // Needs at least one value. Of an even number it takes the upper of the two in the middle: 1,
    // 2, 3, 4 gives 3. The vector is a copy, so the caller's order stays as it was.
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

double MeanMain(const std::vector<RunningGame::Cost>& costs) {
    double sum = 0;
    for (auto& cost : costs) sum += cost.main;
    return sum / double(costs.size());
}
double LongestMain(const std::vector<RunningGame::Cost>& costs) {
    double longest = 0;
    for (auto& cost : costs) longest = std::max(longest, cost.main);
    return longest;
}

double TimeOf(const std::vector<RunningGame::Cost>& costs) {
    double time = 0;
    // A quicker frame still waits for the screen: 10 ms and 30 ms make 16.7 + 30 = 46.7 ms.
    for (auto& cost : costs) time += std::max(cost.main, 1000 / 60.);
    return time;
}

RunningGame::RunningGame(const std::function<std::string()>& setUp, float size) {
    App::Options options;
    options.data = DataFolder();
    options.headless = true;
    options.width = int(1080 * size), options.height = int(1920 * size);
    App::Open(options, setUp);
    Scenes::timeForLoading = Sprites::timeForLoading = 0.005f;
}
RunningGame::~RunningGame() {
    // The game closes before its folder goes, so that it can still use its files while closing.
    App::Close();
    std::filesystem::remove_all(DataFolder());
}

void RunningGame::NextFrame() {
    // Waits for the graphics card, or whatever stands in for it: else its work would count for other frames.
    auto finish = [] {
        auto* card = SDL_GetRenderer(SDL_GetWindowFromID(1));
        uint32_t pixel;
        SDL_Rect corner{0, 0, 1, 1};
        // Reading back a single pixel forces SDL to carry out all drawing that is still queued.
        SDL_RenderReadPixels(card, &corner, SDL_PIXELFORMAT_ABGR8888, &pixel, 4);
    };
    double began = Now(), main = WorkTime(), all = TimeOn(CLOCK_PROCESS_CPUTIME_ID);
    ScriptedPlayer::NextFrame();
    DrawFrame();
    Cost cost;
    // Taken before finish, so the wait for the drawing isn't part of main. The cost of all threads
    // is taken after it, and so includes the drawing they did.
    cost.main = WorkTime() - main;
    finish();
    cost.all = TimeOn(CLOCK_PROCESS_CPUTIME_ID) - all;
    costs.push_back(cost);
    // What is left of a sixtieth of a second: after 10 ms of work it sleeps about 6.7 ms.
    double left = 1000 / 60. - (Now() - began);
    if (inRealTime && left > 0) std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(left));
}

void RunningGame::RunFrames(int count) {
    for (int i = 0; i < count; i++) NextFrame();
}
void RunningGame::RunUntil(const std::function<bool()>& condition) {
    for (int i = 0; !condition(); i++) {
        // 3600 frames are a minute at 60 a second. The condition is asked before each frame, so
        // one that already holds runs none.
        if (i == 3600) throw std::runtime_error("what should be measured doesn't come");
        NextFrame();
    }
}
void RunningGame::WaitUntilReady() {
    RunUntil([] { return GameManager::Instance() && Game().Initialized(); });
}
std::vector<RunningGame::Cost> RunningGame::Measure(const std::function<void()>& play) {
    // Frames that ran before don't belong to the measurement. The exchange hands the costs out and
    // leaves an empty list for the next one.
    costs.clear();
    play();
    return std::exchange(costs, {});
}

// What a player waits for before the first tap.
static int WaitForTitle() {
    RunningGame game;
    game.inRealTime = true;
    // Tries the tap once each frame. As long as Tap throws, the title isn't ready and one more
    // frame runs.
    for (bool tapped = false; !tapped;) try {
            game.Tap("TapToStart");
            tapped = true;
        } catch (const std::runtime_error&) {
            game.RunFrames(1);
        }
    // Ends the process right at the tap, without closing the game, so that the closing doesn't add
    // to the time of who waits for this process.
    std::_Exit(0);
}

// Measures everything, or what has one of the arguments in its name. Fails when an aim is missed.
int main(int count, char** words) {
    if (count == 2 && words[1] == std::string("--title")) return WaitForTitle();
    bool good = true;
    for (auto& entry : Entries()) {
        auto wanted = [&](const char* word) { return entry.name.find(word) != std::string::npos; };
        if (count > 1 && std::none_of(words + 1, words + count, wanted)) continue;
        auto value = MeasureApart(entry);
        // A benchmark without a value counts as missed, and its number is printed as nan.
        bool reached = value && *value >= entry.aim.least && *value <= entry.aim.most;
        good &= reached;
        std::printf("%-58s %9.2f %s", entry.name.c_str(), value.value_or(NAN), entry.unit.c_str());
        if (entry.aim.most < 1e30) std::printf("  (aim: at most %g)", entry.aim.most);
        if (entry.aim.least > 0) std::printf("  (aim: at least %g)", entry.aim.least);
        std::printf("%s\n", reached ? "" : "  MISSED");
        std::fflush(stdout);
    }
    return good ? 0 : 1;
}
