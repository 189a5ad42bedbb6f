// Whole runs by themselves: every class through every land that is open from the start of its story. By this the game
// is balanced. RUNS=1000 plays more of them than the usual few, SEED=5000 others,
// LAND=Ruins_Easy only those of one land.
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <map>

#include "benchmark.h"
#include "core/common_types.h"
#include "core/game_manager.h"
#include "map/zone_manager.h"
#include "run/automatic_run.h"

namespace {

struct Share {
    int runs = 0, won = 0;
    void Count(const AutomaticRun& run) { runs++, won += run.won; }
};

void Print(const char* what, const std::map<std::string, Share>& shares) {
    std::cout << "  won by " << what << ":";
    for (auto& [name, share] : shares)
        std::cout << "  " << name << " " << 100 * share.won / std::max(share.runs, 1) << " %";
    std::cout << "\n";
}

double PlayRuns(AutomaticRun::Player player) {
    RunningGame game;
    game.RunFrames(60);
    auto number = [](const char* name, int otherwise) {
        auto* text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    };
    int count = std::max(1, number("RUNS", 96)), firstSeed = number("SEED", 1);
    std::vector<std::string> zones;
    auto* land = std::getenv("LAND");
    for (auto& group : ZoneManager::Instance()->allZones)
        if (!land || group->zones[0]->name == land) zones.push_back(group->zones[0]->name);
    auto& classes = GameManager::Instance()->DeravClasses();

    std::map<std::string, Share> byClass, byZone;
    std::map<std::string, int> ends;
    int battles = 0, turns = 0, endless = 0;
    double began = Now();
    for (int i = 0; i < count; i++) {
        auto heroClass = std::next(classes.begin(), i % int(classes.size()))->first;
        if (heroClass == PlayerClass::WARRIOR_TUTORIAL) continue;
        auto& zone = zones[size_t(i / int(classes.size())) % zones.size()];
        auto run = AutomaticRun::Play(zone, heroClass, std::to_string(firstSeed + i), player);
        byClass[std::string(NameOf(heroClass))].Count(run);
        byZone[zone].Count(run);
        battles += run.battles;
        turns += run.turns;
        if (!run.ended) {
            endless++;
            std::cout << "run " << firstSeed + i << " of a " << NameOf(heroClass) << " in " << zone << " doesn't end\n";
        }
        if (!run.won) ends["map " + std::to_string(run.mapLevel + 1) + " of " + zone + ", " + run.fellTo]++;
    }
    double seconds = (Now() - began) / 1000;
    std::cout << count << " runs, " << battles / count << " battles and " << turns / count << " turns each, " << endless
              << " without an end\n";
    Print("class", byClass);
    Print("land", byZone);
    std::vector<std::pair<int, std::string>> worst;
    for (auto& [where, times] : ends) worst.emplace_back(times, where);
    std::sort(worst.rbegin(), worst.rend());
    std::cout << "  most heroes fall on:\n";
    for (size_t i = 0; i < std::min<size_t>(worst.size(), 12); i++)
        std::cout << "    " << worst[i].first << " x " << worst[i].second << "\n";
    return count / seconds;
}

const Benchmark careful{"whole runs in a second, with a careful player", "", AtLeast(5),
                        [] { return PlayRuns(AutomaticRun::Player::Careful); }};
const Benchmark careless{"whole runs in a second, with a careless player", "", AtLeast(5),
                         [] { return PlayRuns(AutomaticRun::Player::Careless); }};

} // namespace
