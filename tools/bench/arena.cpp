// The arena's rounds by themselves: builds of every class, as players make them, against rivals that chance has built.
// RIVALS=100 plays more rounds of each class, SEED=5000 others, LEAGUE=1 those against the rivals of the league.
#include <iomanip>
#include <iostream>

#include "arena/arena_bot.h"
#include "arena/arena_enemy_repository.h"
#include "arena/arena_manager.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/encounter_data.h"
#include "benchmark.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "played_runs.h"

namespace {

// A battle of exactly this many rounds still counts as quick, since Count compares with <=.
constexpr int longest = 15; // turns of nine battles of ten

// Of the given class and the current round. A player's levels bring energies, too.
std::shared_ptr<PlayerState> AverageBuild(const ClassScriptable& heroClass) {
    // The hero comes from the same repository that makes the chance rivals, so both sides are
    // built by one set of rules. The build starts as a fresh state of the class, and the
    // repository makes the finished hero from it.
    ArenaPlayerStateData build;
    build.OverrideState(*SaveManager::CreateStateData(heroClass));
    auto hero = ArenaRandomEnemyRepositorySO().GeneratePlayerState(build);
    SeededRandom random(Chance::Range(0, 1'000'000));
    ArenaBot(*hero, random).TakeEnergies();
    // Comes after the bot has taken its energies, so that the deck is set up for a hero who
    // already has them.
    hero->InitEnergyDeck();
    hero->isArena = true; // both sides dry out in the end
    return hero;
}

struct Tally {
    int battles = 0, won = 0, quick = 0, endless = 0;
    long turns = 0;

    // The flags add up as 0 or 1. A battle that didn't end still counts as a battle and adds its
    // rounds, so it stays in the averages.
    void Count(const AutomaticBattle& battle) {
        battles++, won += battle.won, quick += battle.rounds <= longest, endless += !battle.ended;
        turns += battle.rounds;
    }
    // Multiplies before it divides, because all of this is in whole numbers: 7 of 20 gives 700 /
    // 20 = 35, while 7 / 20 alone would be 0. An empty tally gives 0 instead of a division by
    // zero.
    int Percent(int share) const { return 100 * share / std::max(battles, 1); }
};

void FindOpponents(RunningGame& game) {
    // The search moves on by steps, with one frame of the game between them, and is over when Step
    // answers true.
    auto finding = ArenaManager::StartMatchMaking();
    while (!finding.Step()) game.RunFrames(1);
}

double PlayRounds() {
    RunningGame game;
    game.WaitUntilReady();
    ClearTheTitleAway();
    int each = FromEnvironment("RIVALS", 20), seed = FromEnvironment("SEED", 1);
    auto& classes = Game().ArenaDeravClasses();
    ArenaRandomEnemyRepositorySO chance;
    ArenaCloudEnemyRepository league;
    bool ranked = FromEnvironment("LEAGUE", 0);
    // The cast gives both branches a common type. Without it the compiler can't choose between two
    // different repositories.
    IArenaEnemyRepository& rivals = ranked ? static_cast<IArenaEnemyRepository&>(league) : chance;
    double making = 0, longestMaking = 0;
    int made = 0;

    std::cout << "           won  turns  short  level ";
    for (auto& [heroClass, definition] : classes) std::cout << std::setw(6) << NameOf(heroClass).substr(0, 5);
    std::cout << "\n";
    std::map<PlayerClass, Tally> byClass, byRival;
    Tally all;
    for (int round = 1; round <= ArenaManager::TOTAL_ROUNDS; round++) {
        // The account counts levels from 0, so round 1 is level 0. It must be set before
        // AverageBuild, which builds for the current round.
        Account().arenaState.arenaLevel = round - 1;
        Tally here;
        std::map<PlayerClass, Tally> hereByClass;
        int levels = 0;
        for (int i = 0; i < each; i++) {
            if (ranked) FindOpponents(game);
            for (auto& [heroClass, definition] : classes) {
                // The build takes one seed and the battle the next: with SEED=1 the first pair
                // uses 1 and 2, the second 2 and 3. The same settings therefore hand out the same
                // seeds again.
                ArenaManager::Instance()->SeedSubSystem.emplace(seed++);
                auto hero = AverageBuild(*definition);
                // Times the making of the rival alone. The hero's build and the battle stay
                // outside, as the result is about rivals.
                double began = WorkTime();
                auto rival = rivals.GeneratePlayerState(*rivals.GetEnemy(round));
                double took = WorkTime() - began;
                making += took, made++;
                longestMaking = std::max(longestMaking, took);
                levels += rival->baseStats.Level;
                auto rivalClass = rival->currentClassData()->Class;
                auto encounter =
                    std::make_shared<EncounterData>(Encounter{.heroes = {rival}, .seed = seed, .arenaMode = true});
                auto battle = AutomaticBattle::Play(encounter, hero, seed);
                // One battle goes into five tallies. The maps make an empty one when a class turns
                // up for the first time.
                for (auto* tally : {&all, &here, &byClass[heroClass], &hereByClass[heroClass], &byRival[rivalClass]})
                    tally->Count(battle);
            }
        }
        std::cout << "  round " << std::setw(2) << round << std::setw(4) << here.Percent(here.won) << std::setw(7)
                  << here.turns / here.battles << std::setw(7) << here.Percent(here.quick) << std::setw(7)
                  << std::setprecision(2) << double(levels) / here.battles << " ";
        for (auto& [heroClass, tally] : hereByClass) std::cout << std::setw(6) << tally.Percent(tally.won);
        std::cout << std::endl;
    }
    std::cout << "  all     " << std::setw(4) << all.Percent(all.won) << std::setw(7) << all.turns / all.battles
              << std::setw(7) << all.Percent(all.quick) << "        ";
    for (auto& [heroClass, tally] : byClass) std::cout << std::setw(6) << tally.Percent(tally.won);
    std::cout << "\n  against them                      ";
    // These are still the hero's wins, sorted by the class of the rival: a high number means that
    // this class is easy to beat.
    for (auto& [heroClass, tally] : byRival) std::cout << std::setw(6) << tally.Percent(tally.won);
    std::cout << "\n" << all.endless << " without an end; the slowest rival took " << longestMaking << " ms\n";
    return making / made;
}

const Benchmark rounds{"an arena rival is made, in", "ms", AtMost(2), PlayRounds};

} // namespace
