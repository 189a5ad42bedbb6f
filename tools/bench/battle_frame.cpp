// The fullest battle there can be: a hero with two allies, three enemies, statuses on all of them.
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "benchmark.h"
#include "devtools/battle_starter.h"

namespace {

const Benchmark battleFrame{"frame of the fullest battle, without the graphics card", "ms", AtMost(3), [] {
                                RunningGame game;
                                auto& starter = Object::Create("Battle")->Add<BattleStarter>();
                                starter.GetObject().SurviveSceneChanges();
                                starter.enemies = "MossSnail+PantryAnt+Aphid";
                                starter.crowded = true;
                                auto crowded = [] {
                                    return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3;
                                };
                                for (int i = 0; i < 1000 && !crowded(); i++) game.RunFrames(1);
                                if (!crowded()) throw std::runtime_error("the battle doesn't start");
                                game.RunFrames(60);
                                withoutGraphicsCard = true;
                                std::vector<double> times;
                                for (int i = 0; i < 300; i++) {
                                    double began = WorkTime();
                                    game.RunFrames(1);
                                    times.push_back(WorkTime() - began);
                                }
                                withoutGraphicsCard = false;
                                return Middle(times);
                            }};

} // namespace
