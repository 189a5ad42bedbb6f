// Whole runs by themselves: every class through every zone, with what a player owns who has just opened it. By this the
// game is balanced: docs/balance.md. RUNS=1000 plays more of them, SEED=5000 others, LAND=Ruins_Easy only those of one
// zone, LAND=Ruins or LAND=Easy of several, CLASS=BARD only those of a class. FOES=1 tells of each foe what it takes.
// OWNED=Kitchen_Hard gives all of them what is owned by whoever has opened that zone: so the hours of a land compare.
#include <cstdlib>
#include <cstring>
#include <iomanip>
#include <iostream>
#include <map>

#include "battle/combatants/enemy_ai_base.h"
#include "benchmark.h"
#include "core/common_types.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/date.h"
#include "played_runs.h"
#include "support/automatic_run.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

// What is won by a careful player, in percent: morning, dusk, midnight.
const std::map<std::string, std::array<int, 3>> aims{{"Ruins", {63, 71, 63}},  {"Patch", {62, 80, 50}},
                                                     {"Cellar", {71, 67, 35}}, {"Kitchen", {49, 50, 35}},
                                                     {"Loft", {50, 50, 38}},   {"Waterworks", {48, 33, 25}}};

struct Zone {
    std::string name;
    int maps; // before the boss's
    int aim;
};

// What battles of one kind take from a hero.
struct Toll {
    // The cost is a sum of shares of the hero's health, where 1 is all of it.
    int fights = 0, lost = 0, turns = 0;
    float cost = 0;

    void Count(const AutomaticRun::Fight& fight) {
        fights++, lost += fight.lost, turns += fight.turns, cost += fight.cost;
    }
    // Three fights that cost 0.9 together give 30. Without fights the divisor is 1 and the answer
    // 0.
    long Cost() const { return std::lround(100 * cost / float(std::max(fights, 1))); }
};

// Keeps sums alone and divides when it is asked, so the same run can be counted into several
// tallies, for a zone, a class or all.
struct Tally {
    int runs = 0, won = 0, sawBoss = 0, battles = 0, turns = 0;
    float gold = 0;
    std::array<Toll, 3> tolls; // common, elite, boss
    std::map<std::string, Toll> byFoe;

    // Whether the boss was reached is decided by the caller, who knows how many maps come before
    // him.
    void Count(const AutomaticRun& run, bool atBoss, float earned) {
        runs++, won += run.won, sawBoss += atBoss, battles += run.battles, turns += run.turns, gold += earned;
        for (auto& fight : run.fights) {
            // The order must stay that of the columns which the free TellTolls prints above the
            // rows.
            tolls[fight.foes == EnemyType::Boss ? 2 : fight.foes == EnemyType::Elite ? 1 : 0].Count(fight);
            // A group goes under its first name: "MossSnail+PantryAnt" counts for MossSnail with
            // its whole cost. A name without a plus is kept whole, as substr takes npos for the
            // rest.
            byFoe[fight.against.substr(0, fight.against.find('+'))].Count(fight);
        }
    }
    // For each kind the health that a battle takes, and how many of those who fall do so there, in percent.
    void TellTolls(const std::string& where) const {
        // Runs that did not end count among the fallen too. At least 1, so that a zone where
        // everybody wins can be divided by it.
        int fallen = std::max(runs - won, 1);
        std::cout << "  " << std::left << std::setw(18) << where << std::right;
        for (auto& toll : tolls)
            std::cout << std::setw(6) << toll.Cost() << std::setw(5) << 100 * toll.lost / fallen << std::setw(7)
                      << std::fixed << std::setprecision(1) << float(toll.fights) / float(std::max(runs, 1));
        std::cout << "\n";
    }
    // Whole numbers, rounded down: 2 of 3 are 66.
    int Percent(int share) const { return 100 * share / std::max(runs, 1); }
    int Won() const { return Percent(won); }
    // The mean of a run: 20 battles and 120 turns in two runs make 38 minutes, so 19 for each.
    int Minutes() const { return int(MinutesOf(battles, turns) / float(std::max(runs, 1))); }
};

std::vector<Zone> Zones() {
    auto* land = std::getenv("LAND");
    std::vector<Zone> zones;
    // The name of the group and the place of the zone in it choose the aim: the second zone of
    // Ruins gets 71. A chosen zone without an entry in the table throws, so a new land needs its
    // aims there.
    for (auto& group : ZoneManager::Instance()->allZones)
        for (size_t i = 0; i < group->zones.size(); i++)
            if (auto& name = group->zones[i]->name; !land || name.find(land) != name.npos)
                zones.push_back({name, int(group->zones[i]->mapDefinitions.size()), aims.at(group->name).at(i)});
    return zones;
}

std::vector<PlayerClass> Classes() {
    std::vector<PlayerClass> classes;
    // Compared whole, unlike LAND, for which a part of the name is enough. The warrior of the
    // tutorial plays only if he is named here.
    auto* only = std::getenv("CLASS");
    for (auto& [heroClass, definition] : Game().DeravClasses())
        if (only ? NameOf(heroClass) == only : heroClass != PlayerClass::WARRIOR_TUTORIAL) classes.push_back(heroClass);
    return classes;
}

void TellTolls(const std::vector<std::pair<std::string, Tally>>& byZone) {
    std::cout << "  health a battle takes, in %; of the fallen, how many fall there; such battles in a run\n"
                 "                    common            elite             boss\n";
    for (auto& [zone, tally] : byZone) tally.TellTolls(zone);
}

void TellWorst(const std::map<std::string, int>& ends) {
    std::vector<std::pair<int, std::string>> worst;
    for (auto& [where, times] : ends) worst.emplace_back(times, where);
    // Sorting backwards puts the most frequent end first, and equal counts by name from the end of
    // the alphabet.
    std::sort(worst.rbegin(), worst.rend());
    std::cout << "  most heroes fall on:\n";
    // ENDS sets how many are told. A negative number turns into a huge size_t, so that all of them
    // are.
    for (size_t i = 0; i < std::min<size_t>(worst.size(), size_t(FromEnvironment("ENDS", 12))); i++)
        std::cout << "    " << worst[i].first << " x " << worst[i].second << "\n";
}

// Answers runs per second for the benchmark. The tables for balancing are printed on the way.
double PlayRuns(AutomaticRun::Player player) {
    RunningGame game;
    game.RunFrames(60);
    ClearTheTitleAway();
    auto classes = Classes();
    auto zones = Zones();
    if (zones.empty()) return 0; // only the clock is asked for
    // RUNS is shared out over zones and classes and rounded down: with 18 zones and 5 classes, 144
    // gives 1 of each, 90 in all, and 1000 gives 11 of each, 990 in all. It is at least one of
    // each, however small RUNS is.
    int each = std::max(1, FromEnvironment("RUNS", 144) / int(zones.size() * classes.size())),
        seed = FromEnvironment("SEED", 1);

    std::map<PlayerClass, Tally> byClass;
    std::map<std::string, int> ends;
    std::vector<std::pair<std::string, Tally>> byZone;
    Tally all;
    // Begins after the game has started, so that its loading does not lower the rate.
    double began = WorkTime();
    std::cout << "                   won  aim  boss  battles  turns  minutes  gold ";
    for (auto heroClass : classes) std::cout << std::setw(6) << NameOf(heroClass).substr(0, 5);
    std::cout << "\n";
    for (auto& zone : zones) {
        auto* owned = std::getenv("OWNED");
        // Bought again for each zone, as the purchases of the one before are wiped by it.
        BuyAllBefore(owned ? owned : zone.name);
        Tally here;
        std::map<PlayerClass, Tally> hereByClass;
        for (int i = 0; i < each; i++)
            for (auto heroClass : classes) {
                // Refers to the gold in the account itself: set to 0 before the run and read after
                // it, it holds what the run has earned. This needs the account to stay the same
                // object during the run.
                float& gold = Game().CurrentGameState()->Gold = 0;
                // Each run takes the next seed, so the same SEED with the same zones and classes
                // asks for the same ones.
                auto run = AutomaticRun::Play(zone.name, heroClass, std::to_string(seed++), player);
                // The brackets add a tally for a class that has none yet. Pointers into a map stay
                // valid when it grows.
                for (auto* tally : {&all, &here, &byClass[heroClass], &hereByClass[heroClass]})
                    tally->Count(run, run.mapLevel >= zone.maps, gold);
                // The seed has already moved on, so the message tells the one before, with which
                // SEED can repeat it.
                if (!run.ended || run.fellTo.ends_with("(for ever)"))
                    std::cout << "run " << seed - 1 << " of a " << NameOf(heroClass) << " in " << zone.name
                              << " doesn't end: " << run.fellTo << "\n";
                // Levels count from 0 and the text from 1. A boss behind three maps is met at
                // level 3, which is told as map 4.
                if (!run.won)
                    ends["map " + std::to_string(run.mapLevel + 1) + " of " + zone.name + ", " + run.fellTo]++;
            }
        std::cout << "  " << std::left << std::setw(18) << zone.name << std::right << std::setw(4) << here.Won()
                  << std::setw(5) << zone.aim << std::setw(6) << here.Percent(here.sawBoss) << std::setw(9)
                  << here.battles / here.runs << std::setw(7) << here.turns / here.runs << std::setw(9)
                  << here.Minutes() << std::setw(6) << int(here.gold / float(here.runs)) << " ";
        for (auto heroClass : classes) std::cout << std::setw(6) << hereByClass[heroClass].Won();
        // Flushed, so that a zone shows as soon as it is done.
        std::cout << std::endl;
        byZone.emplace_back(zone.name, here);
    }
    double seconds = (WorkTime() - began) / 1000;
    std::cout << "  " << std::left << std::setw(56) << "all" << std::right;
    for (auto heroClass : classes) std::cout << std::setw(6) << byClass[heroClass].Won();
    std::cout << "\n";
    // Comes last, so that the sum is the bottom row of the tolls.
    byZone.emplace_back("all", all);
    TellTolls(byZone);
    // Relies on the tolls being printed before: they leave the stream at fixed notation, and here
    // just the precision is set. A foe is in the map only after a fight, so its fights are not 0.
    if (std::getenv("FOES"))
        for (auto& [foe, toll] : all.byFoe)
            std::cout << "  " << std::left << std::setw(18) << foe << std::right << std::setw(4) << toll.Cost()
                      << " %, " << std::setw(3) << toll.lost << " of " << std::setw(5) << toll.fights << " lost, "
                      << std::setprecision(1) << float(toll.turns) / float(toll.fights) << " turns\n";
    TellWorst(ends);
    return all.runs / seconds;
}

// ---- Champions up the clock

struct Tower {
    const char* zone;
    const char* home; // the land whose winners climb it
    int aim;
};
constexpr Tower towers[]{
    {"Tower_Easy", "Cellar_Easy", 55}, {"Tower_Medium", "Loft_Easy", 35}, {"Tower_Hard", "Waterworks_Easy", 20}};

// Answers whether one has won there, who has become a champion by that.
bool MakeChampion(const char* home, PlayerClass heroClass, int& seed) {
    // What earlier climbs left behind must not reach into the next one.
    Game().CurrentGameState()->AllTowerStates.clear();
    Game().CurrentGameState()->HallOfFameSlimes.clear(); // with hundreds in it, saving would take most of the time
    // Each try moves the caller's seed on, so a lost run is not repeated. After twenty losses the
    // answer is false, and the caller leaves this climb out.
    for (int tries = 0; tries < 20; tries++)
        if (AutomaticRun::Play(home, heroClass, std::to_string(seed++), AutomaticRun::Player::Careful).won) return true;
    return false;
}

// The game draws the map of a climb from the time of day, so that time follows the seed here.
AutomaticRun Climb(const char* zone, int seed) {
    // The clock stands still during the climb, at a second that differs by seed.
    Calendar::SetSource([seed] { return Calendar::FromUnix(1'800'000'000 + seed); });
    auto run = AutomaticRun::Climb(zone, AutomaticRun::Player::Careful);
    // The source is taken back before anything else plays, or later runs would keep this moment.
    Calendar::SetSource({});
    // What comes after the top is lost sooner or later, and says nothing about the clock.
    auto boss = std::ranges::find(run.fights, EnemyType::Boss, &AutomaticRun::Fight::foes);
    // The boss's own fight stays: if he is third of five, three are left. Just the list is cut,
    // while the run's counts of battles and turns stay as they were.
    if (boss != run.fights.end()) run.fights.erase(boss + 1, run.fights.end());
    return run;
}

double PlayClimbs() {
    RunningGame game;
    game.RunFrames(60);
    ClearTheTitleAway();
    auto classes = Classes();
    auto* land = std::getenv("LAND");
    // Shared out over all towers, even if LAND picks one: with three towers and 5 classes, 144
    // gives 9 climbs each.
    int each = std::max(1, FromEnvironment("RUNS", 144) / int(std::size(towers) * classes.size())),
        seed = FromEnvironment("SEED", 1), climbs = 0;
    auto top = int(TowerManager::Instance()->allFloorTowerMapDefinitions.size());
    std::map<std::string, int> ends;
    std::vector<std::pair<std::string, Tally>> byZone;
    // Adds up the climbs alone. Winning the champions takes runs of its own, which do not belong
    // in the rate.
    double seconds = 0;
    std::cout << "                   won  aim floors  battles  turns  minutes  gold ";
    for (auto heroClass : classes) std::cout << std::setw(6) << NameOf(heroClass).substr(0, 5);
    std::cout << "\n";
    for (auto& [zone, home, aim] : towers) {
        if (land && !std::strstr(zone, land)) continue;
        // The champion comes from the home land, so he owns what fits that land and not the tower.
        BuyAllBefore(home);
        Tally here;
        std::map<PlayerClass, Tally> hereByClass;
        int floors = 0;
        for (int i = 0; i < each; i++)
            for (auto heroClass : classes) {
                if (!MakeChampion(home, heroClass, seed)) continue;
                // Set to 0 after the champion was made, so that the gold of his winning run is not
                // counted.
                float& gold = Game().CurrentGameState()->Gold = 0;
                double began = WorkTime();
                auto run = Climb(zone, seed);
                seconds += (WorkTime() - began) / 1000;
                climbs++;
                // Must come before the tallies count the run. With a top of 10, whoever gets to
                // level 11 has won, even if he falls later.
                run.won |= run.mapLevel > top; // and went on from the bottom
                floors += run.mapLevel;
                // No boss is noted, since this table shows floors in that column.
                for (auto* tally : {&here, &hereByClass[heroClass]}) tally->Count(run, false, gold);
                if (!run.ended || run.fellTo.ends_with("(for ever)"))
                    std::cout << "climb " << seed - 1 << " of a " << NameOf(heroClass) << " in " << zone
                              << " doesn't end: floor " << run.mapLevel << ", " << run.fellTo << "\n";
                if (!run.won) ends["floor " + std::to_string(run.mapLevel) + " of " + zone + ", " + run.fellTo]++;
            }
        // Can be 0 if no class made a champion, and the means below divide by it.
        int runs = std::max(here.runs, 1);
        std::cout << "  " << std::left << std::setw(18) << zone << std::right << std::setw(4) << here.Won()
                  << std::setw(5) << aim << std::setw(6) << floors / runs << std::setw(9) << here.battles / runs
                  << std::setw(7) << here.turns / runs << std::setw(9) << here.Minutes() << std::setw(6)
                  << int(here.gold / float(runs)) << " ";
        for (auto heroClass : classes) std::cout << std::setw(6) << hereByClass[heroClass].Won();
        std::cout << std::endl;
        byZone.emplace_back(zone, here);
    }
    TellTolls(byZone);
    TellWorst(ends);
    return climbs / seconds;
}

const Benchmark climbs{"whole runs up the clock in a second, by careful champions", "", AtLeast(2), PlayClimbs};
// Each of these starts a game of its own and begins at the same seed, so the careful and the
// careless player meet the same seeds.
const Benchmark careful{"whole runs in a second, with a careful player", "", AtLeast(5),
                        [] { return PlayRuns(AutomaticRun::Player::Careful); }};
const Benchmark careless{"whole runs in a second, with a careless player", "", AtLeast(5),
                         [] { return PlayRuns(AutomaticRun::Player::Careless); }};

} // namespace
