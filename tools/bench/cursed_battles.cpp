// Heroes who have just set out, under two curses at once: such a fight may be lost, but it has to end. CURSED=20000
// plays more of them than usual, SEED=5000 others.
#include <iostream>

#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/encounter_data.h"
#include "benchmark.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/random.h"
#include "perks/modifiers/modifier.h"
#include "played_runs.h"

static double PlayCursed() {
    RunningGame game;
    game.RunFrames(60);
    auto enemies = Definitions::Folder<EnemyAIBase>("Enemies");
    std::erase_if(enemies, [](auto& enemy) { return enemy->name == "doppelganger_derav"; }); // made of the hero
    auto curses = Definitions::Folder<BattleModifier>("Modifiers");
    auto& classes = Game().DeravClasses();
    int count = FromEnvironment("CURSED", 1000), first = FromEnvironment("SEED", 1), endless = 0;
    double began = WorkTime();
    for (int seed = first; seed < first + count; seed++) {
        SeededRandom random(seed);
        auto draw = [&](auto& list) { return *std::next(list.begin(), random.Next(int(list.size()))); };
        auto [heroClass, definition] = draw(classes);
        if (heroClass == PlayerClass::WARRIOR_TUTORIAL) continue;
        auto hero = PlayerState::NewHero(*definition);
        auto one = draw(curses), other = draw(curses);
        if (one->modifierType == other->modifierType) continue; // the stronger takes the weaker one's place
        hero->AllModifiers = {one, other};
        auto enemy = draw(enemies);
        Game().playerState = hero;
        auto encounter = std::make_shared<EncounterData>(std::vector{enemy}, "", false, false, seed);
        auto battle = AutomaticBattle::Play(encounter, hero, seed);
        Game().playerState = nullptr;
        if (battle.ended) continue;
        endless++;
        std::cout << "seed " << seed << ": " << definition->name << " and " << enemy->name << " fight for ever under "
                  << one->name << " and " << other->name << "\n";
    }
    std::cout << count << " battles under curses, " << endless << " without an end\n";
    return 1000 * count / (WorkTime() - began);
}

static const Benchmark cursedBattles{"cursed battles in a second", "", AtLeast(500), PlayCursed};
