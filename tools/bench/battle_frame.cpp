// The fullest battle there can be: a hero with two allies, three enemies, statuses on all of them.
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "benchmark.h"
#include "devtools/battle_starter.h"

namespace {

bool IsCrowded() { return BattleManager::Instance() && BattleManager::Instance()->Allies.size() == 3; }

void Crowd(RunningGame& game, const std::function<void()>& runFrame) {
    auto& starter = Object::Create("Battle")->Add<BattleStarter>();
    starter.GetObject().SurviveSceneChanges();
    starter.enemies = "MossSnail+PantryAnt+Aphid";
    starter.crowded = true;
    for (int i = 0; i < 1000 && !IsCrowded(); i++) runFrame();
    if (!IsCrowded()) throw std::runtime_error("the battle doesn't start");
    game.RunFrames(60);
}

const Benchmark battleFrame{"frame of the fullest battle, without the graphics card", "ms", AtMost(3), [] {
                                RunningGame game;
                                Crowd(game, [&] { game.RunFrames(1); });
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

// From the moment when the cover leaves until everybody stands there. The least of several runs: other programs
// make a frame longer, never shorter.
const Benchmark battleOpening{"longest frame while the fullest battle opens", "ms", AtMost(16), [] {
                                  double least = 1e9;
                                  for (int run = 0; run < 4; run++) {
                                      RunningGame game;
                                      double longest = 0;
                                      int shown = 0; // frames; the first few load pictures, behind the cover
                                      auto measure = [&] {
                                          double began = Now();
                                          game.RunFrames(1);
                                          bool isOpen = BattleManager::Instance() && Scenes::Active().name == "Battle";
                                          if (isOpen && ++shown > 10) longest = std::max(longest, Now() - began);
                                      };
                                      Crowd(game, measure);
                                      for (int i = 0; i < 60; i++) measure();
                                      least = std::min(least, longest);
                                  }
                                  return least;
                              }};

} // namespace
