// Whole battles by themselves: every class with its starting items against every enemy.
#include <iostream>

#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/encounter_data.h"
#include "benchmark.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"

namespace {

constexpr int each = 10; // battles of a class against an enemy, by seeds of their own

// How heroes use the skills that need a plan.
std::string SkillPlan(PlayerClass playerClass) {
    // The plan is the JSON that goes into the hero's conditionJson. The sorcerer's names two
    // energies with a charge of at least 5 each, the bard's goes through songs 0, 2, 1 three
    // times. The other classes get no plan.
    if (playerClass == PlayerClass::SORCERER)
        return R"({"energyConditions":[{"energyType":0,"minCharge":5},{"energyType":2,"minCharge":5}]})";
    if (playerClass == PlayerClass::BARD) return R"({"songsIndex":[0,2,1,0,2,1,0,2,1]})";
    return "";
}

const Benchmark battles{
    "battles in a second", "", AtLeast(10000), [] {
        RunningGame game;
        game.RunFrames(60);
        // Makes the manager if the game's first 60 frames haven't brought one.
        if (!AssetDataManager::Instance()) Object::Create("Definitions")->Add<AssetDataManager>();
        auto enemies = Definitions::Folder<EnemyAIBase>("Enemies");
        int count = 0, won = 0, rounds = 0, endless = 0;
        double spent = 0;
        std::map<std::string, int> wonAgainst;
        for (auto& [playerClass, definition] : Game().DeravClasses()) {
            if (playerClass == PlayerClass::WARRIOR_TUTORIAL) continue; // never loses, however long it takes
            auto hero = PlayerState::NewHero(*definition);
            hero->AutoClassSkillData.conditionJson = SkillPlan(playerClass);
            // The count of wins runs on over all classes. The difference from this mark is what
            // the current class has won.
            int wonBefore = won;
            // Goes round the enemies instead of finishing one at a time: with 40 enemies there are
            // 400 battles, and the fourth enemy comes at i = 3, 43, 83 and so on.
            for (int i = 0; i < each * int(enemies.size()); i++) {
                auto& enemy = enemies[size_t(i) % enemies.size()];
                double start = WorkTime();
                // The running count is the seed of both the encounter and the battle. It rises
                // after each battle, so no two share a seed, and the next run of the benchmark
                // uses the same ones.
                auto battle = AutomaticBattle::Play(
                    std::make_shared<EncounterData>(std::vector{enemy}, "", false, false, count), hero, count);
                // Adds up the battles alone; what is printed between them doesn't count.
                spent += WorkTime() - start;
                count++;
                won += battle.won;
                wonAgainst[enemy->name] += battle.won;
                rounds += battle.rounds;
                endless += !battle.ended;
                if (!battle.ended)
                    std::cout << definition->name << " and " << enemy->name << " fight for ever: " << battle.healthLeft
                              << " against " << battle.enemiesHealth << " after " << battle.rounds << " rounds\n";
            }
            std::cout << definition->name << " wins "
                      << 100 * (won - wonBefore) / std::max(each * int(enemies.size()), 1) << " %\n";
        }
        // The wins stand first in the pair, so sorting puts the enemies that heroes beat least
        // often at the top, and equal ones by name.
        std::vector<std::pair<int, std::string>> hardest;
        for (auto& [enemy, times] : wonAgainst) hardest.emplace_back(times, enemy);
        std::sort(hardest.begin(), hardest.end());
        // This is the number of battles against one enemy, that is, the heroes times each: 7
        // heroes make 70, and 35 wins are then 50 %.
        int heroes = count / std::max(int(enemies.size()), 1);
        for (auto& [times, enemy] : hardest)
            std::cout << "  " << 100 * times / heroes << " % against " << enemy << "\n";
        std::cout << count << " battles, " << rounds / std::max(count, 1) << " rounds each, "
                  << 100 * won / std::max(count, 1) << " % won, " << endless << " without an end\n";
        // The time is in milliseconds: 4000 battles in 250 ms are 16 for each millisecond, or
        // 16000 in a second.
        return count / spent * 1000;
    }};

} // namespace
