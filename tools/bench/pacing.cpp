// How long somebody waits in a fight who knows what he wants.
#include <filesystem>

#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "devtools/battle_starter.h"
#include "engine/script/names.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "screens.h"

namespace {

// A player that presses the game's own buttons and drags its energies, and reads the game's clock
// around each step. The constructor returns once the hero may act, so Play and PlayEvenly can
// start at once.
class FastPlayer : public RunningGame {
public:
    FastPlayer(const std::string& enemies, const std::string& heroClass) : RunningGame(SetUpGame, 0.1f) {
        WaitUntilReady();
        // The fields of the starter are filled after Add has returned, so it must not need them
        // any sooner. Its object has to outlive the change of scene that leads into the battle.
        auto& starter = Object::Create("Battle")->Add<BattleStarter>();
        starter.GetObject().SurviveSceneChanges();
        starter.enemies = enemies;
        starter.heroClass = heroClass;
        // The manager is asked for first, since Hero() dereferences it and there is none before
        // the battle has loaded.
        RunUntil([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
        RunFrames(120); // the cover opens
    }

    // A thought of a third of a second for each energy.
    void Play(int turns) {
        // Adds to waited and foesTurns, but sets total afresh, so after two calls these speak of
        // different spans unless the first two are cleared between them.
        double begin = Clock::time;
        while (turns-- > 0 && !IsOver()) {
            double ready = Clock::time;
            // A turn can begin before its energies are in the hand. The time until the first one
            // lies there counts as waiting.
            RunUntil([] { return IsOver() || (Hero().isCurrentTurn && !Hero().hand->energies.empty()); });
            waited += Clock::time - ready;
            while (!IsOver() && !Hero().hand->energies.empty()) {
                // Chosen anew after each drag, because the last one may have filled a card or
                // emptied the hand.
                auto [energy, card] = Choose();
                if (!card) break;
                Run(0.33f);
                try {
                    Drag(NumberedPath(energy->GetObject()), NumberedPath(card->GetObject()), 0.15f);
                } catch (const std::exception& covered) {
                    if (std::getenv("TELL")) std::printf("    %s\n", covered.what());
                    // A refused drag is no end: the loop thinks for another 0.33 s and chooses
                    // again. The count runs through the whole life of the player and not by turn,
                    // so the 21st refusal stops the benchmark.
                    if (++refused > 20) throw;
                }
            }
            if (IsOver()) break;
            Run(0.33f);
            double done = Clock::time;
            while (Hero().isCurrentTurn && !IsOver()) { // as long as it takes
                Tap("Hero/Tray/EndTurn");
                Run(0.1f);
                // With something left in the hand the game may ask whether the turn shall really
                // end. The dialog gets 0.3 s before its button is tapped.
                if (PopupManager::Instance()->ArePopupsOpen()) Run(0.3f), Tap("\"End it\"");
                RunUntil([] { return IsOver() || !Hero().isCurrentTurn; });
            }
            double ended = Clock::time;
            RunUntil([] { return IsOver() || Hero().isCurrentTurn; });
            // Runs from the decision to end the turn until the hero may act again, so what still
            // swings out of his own turn is in it as well as the foe's turn.
            waited += Clock::time - done;
            if (std::getenv("TELL"))
                std::printf("    own %.2f, swings out %.2f, foe %.2f\n", done - ready, ended - done,
                            Clock::time - ended);
            // A foe's turn in which the fight ended is cut short and would spoil the measure, so
            // it is left out. Therefore a finished fight has one round more than there are
            // entries.
            if (!IsOver()) foesTurns.push_back(Clock::time - ended);
        }
        total = Clock::time - begin;
    }

    // How long foes live and how much they play changes whenever they are balanced: here none falls, and each plays two
    // energies a turn.
    void PlayEvenly(int turns) {
        // Changes the first living foe alone, so this suits fights against a single one.
        auto& foe = *BattleManager::Instance()->enemyBattleManager->EnemiesAlive().at(0)->currentStats;
        auto& own = *Hero().currentStats;
        foe.BaseEnergyDraw = 2;
        foe.BaseMaxHp = foe.CurrentHP = own.BaseMaxHp = own.CurrentHP = 1000;
        Play(1); // it had its first hand already
        // The first turn was played with a hand drawn before the change above, so its times are
        // thrown away. Play sets total by itself, and refused goes on counting.
        waited = 0;
        foesTurns.clear();
        Play(turns);
    }

    // The first is a sum over calls of Play, the second the length of the last call, both in
    // seconds of the game's clock.
    double waited = 0, total = 0;
    int refused = 0; // what lay under something else
    std::vector<double> foesTurns;

private:
    static ::Player& Hero() { return *BattleManager::Instance()->Player; }
    static bool IsOver() {
        return !Hero().IsAlive() || BattleManager::Instance()->enemyBattleManager->AllEnemiesDied();
    }
    // Takes the first energy that fits an unfilled slot of its own type. Without such a match it
    // answers the last pair that is possible at all: with two energies and two open cards, the
    // second energy and the second card. Both are null if no card can take anything.
    static std::pair<Energy*, Item*> Choose() {
        std::pair<Energy*, Item*> any{nullptr, nullptr};
        for (auto* energy : Hero().hand->energies)
            for (auto* card : Hero().inventory->Items()) {
                if (card->Exhausted() || !card->CanBeFilled()) continue;
                any = {energy, card};
                for (auto* slot : card->currentCost)
                    if (slot->percent < 1 && slot->type == energy->energyData->EnergyType) return any;
            }
        return any;
    }
};

// Shared by the two benchmarks below that play evenly, so another pair here moves both of their
// results.
const std::vector<std::pair<const char*, const char*>> fights{
    {"MossSnail", "WARRIOR"}, {"PantryAnt", "THIEF"}, {"Thistlebur", "SORCERER"}, {"StagBeetle", "WARRIOR"}};

const Benchmark reflection{"a fight against one's double", "s", AtMost(90), [] {
                               std::vector<double> fights;
                               for (auto* heroClass : {"WARRIOR", "THIEF", "SORCERER", "PALADIN", "BARD"}) {
                                   FastPlayer player("doppelganger_derav", heroClass);
                                   // Thirty turns are the most that is played, and a fight that is
                                   // over sooner stops there.
                                   player.Play(30);
                                   std::printf("  %-12s %.0f s in %zu rounds\n", heroClass, player.total,
                                               player.foesTurns.size() + 1);
                                   fights.push_back(player.total);
                               }
                               return Middle(fights);
                           }};

// 2.4 s of it are its opening, the flights of two energies one by one, and a breath at the end.
const Benchmark turn{"a foe's turn", "s", AtMost(2.9), [] {
                         std::vector<double> turns;
                         for (auto& [enemy, heroClass] : fights) {
                             FastPlayer player(enemy, heroClass);
                             player.PlayEvenly(5);
                             std::printf("  %-12s %.2f s\n", enemy, Middle(player.foesTurns));
                             // The single turns are pooled, up to 20 from four fights, and not the
                             // middles of the fights.
                             turns.insert(turns.end(), player.foesTurns.begin(), player.foesTurns.end());
                         }
                         return Middle(turns);
                     }};

const Benchmark waiting{"share of a fight that a fast player waits", "%", AtMost(64), [] {
                            double waited = 0, total = 0;
                            for (auto& [enemy, heroClass] : fights) {
                                FastPlayer player(enemy, heroClass);
                                player.PlayEvenly(8);
                                double last = player.foesTurns.back(); // a fight ends in the turn before
                                // Taken from both sums, as it is part of both: 40 s waited of 60 s
                                // with a last turn of 3 s become 37 of 57.
                                player.waited -= last, player.total -= last;
                                std::printf("  %-12s %.0f %% of %.0f s\n", enemy, 100 * player.waited / player.total,
                                            player.total);
                                waited += player.waited, total += player.total;
                            }
                            // Long fights weigh more: 30 of 40 s and 10 of 60 s make 40 %, where
                            // the mean of the two shares would be about 46 %.
                            return 100 * waited / total;
                        }};

} // namespace
