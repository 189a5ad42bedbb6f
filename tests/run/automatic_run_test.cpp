// Runs that play themselves: the game is balanced by them, so nothing but its enemies may stop a hero.
#include <span>

#include "core/game_test.h"
#include "engine/numbers.h"
#include "support/automatic_run.h"

namespace {

class AutomaticRunTest : public GameTest {};

} // namespace

TEST_F(AutomaticRunTest, IsNotHeldUpByWhatAFightHasLeftOpen) {
    ASSERT_LT(StartGame(), 5);
    for (int seed = 1; seed <= 12; seed++) {
        auto run = AutomaticRun::Play("Ruins_Easy", PlayerClass::NECROMANCER, std::to_string(seed),
                                      AutomaticRun::Player::Careful);
        EXPECT_TRUE(run.ended) << seed;
        EXPECT_EQ(run.fellTo.find("for ever"), run.fellTo.npos) << seed << ": " << run.fellTo;
    }
}

// CI runs this as GCC and as Clang build it: the run of the day must be the same one on every phone. Where a change to
// cards, foes, events or maps is meant to alter a run, put the new text here.
TEST_F(AutomaticRunTest, ASeedMeansTheSameRunWithEveryCompiler) {
    struct {
        const char* zone;
        PlayerClass heroClass;
        const char *seed, *outcome;
    } const runs[]{
        {"Ruins_Easy", PlayerClass::WARRIOR, "1",
         "Map_Small_3 Map_Large_1 Map_Large_2 Boss_Ruins "
         "| Woodlouse+Woodlouse 5 0% | MossSnail 4 25% | DewSprite 3 17% | 15 battles, 42 turns, won, 140 gold"},
        {"Ruins_Easy", PlayerClass::SORCERER, "acorn",
         "Map_Small_1 Map_Large_1 Map_Large_3 Boss_Ruins "
         "| Woodlouse+Woodlouse 2 0% | Earwig 2 3% | MossSnail 2 0% | 16 battles, 42 turns, won, 163 gold"},
        {"Patch_Easy", PlayerClass::THIEF, "8",
         "Map_Small_1 Map_Large_1 Map_Large_2 Map_Large_3 Boss_Patch "
         "| WaspDuelist 3 28% | BeanGunner 3 14% | PumpkinBrute 8 38% | 18 battles, 62 turns, won, 87 gold"},
        {"Cellar_Easy", PlayerClass::NECROMANCER, "7",
         "Map_Small_3 Map_Large_3 Map_Large_2 Map_Large_1 Boss_Cellar "
         "| JamGhoul 4 48% | doppelganger_derav 4 61% | PickleJar 2 9% | 20 battles, 60 turns, lost, 8 gold"},
    };
    ASSERT_LT(StartGame(), 5);
    for (auto& [zone, heroClass, seed, outcome] : runs) {
        Account().Gold = 0; // of the runs before it
        std::string told, map;
        auto run = AutomaticRun::Play(zone, heroClass, seed, AutomaticRun::Player::Careful, [&](auto&, auto&) {
            if (map == Record().currentMapData) return;
            map = Record().currentMapData;
            told += map + " ";
        });
        for (auto& fight : std::span(run.fights).first(std::min<size_t>(3, run.fights.size())))
            told +=
                "| " + fight.against + " " + NumberText(fight.turns) + " " + NumberText(Round(100 * fight.cost)) + "% ";
        told += "| " + NumberText(run.battles) + " battles, " + NumberText(run.turns) + " turns, " +
                (run.won ? "won" : "lost") + ", " + NumberText(Account().Gold) + " gold";
        EXPECT_EQ(told, outcome) << "If new cards, foes, events or perks have changed this run, its new text is\n"
                                 << told;
    }
}
