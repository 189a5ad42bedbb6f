// The fullest battle there can be: a hero with two allies, three enemies, statuses on all of them.
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "benchmark.h"
#include "devtools/battle_starter.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/scenes.h"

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

// Beyond an empty window: where there is no graphics card, the library that draws takes 100 MB of its own.
// Measured first, since memory that was used once stays with the program.
const Benchmark battleMemory{"memory of the fullest battle", "MB", AtMost(150), [] {
                                 Screen::Open({.width = 1080, .height = 1920, .hidden = true});
                                 Screen::Begin(Color());
                                 Screen::End();
                                 double empty = Memory();
                                 Screen::Close();
                                 RunningGame game;
                                 Crowd(game, [&] { game.RunFrames(1); });
                                 return Memory() - empty;
                             }};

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

// From the moment when the cover leaves until everybody stands there.
const Benchmark battleOpening{"longest frame while the fullest battle opens", "ms", AtMost(16), [] {
                                  RunningGame game;
                                  double longest = 0;
                                  int shown = 0; // frames; the first few load pictures, behind the cover
                                  game.RunFrames(60);
                                  Scenes::timeForLoading = Sprites::timeForLoading = 0.005f; // as in a window
                                  auto measure = [&] {
                                      double began = WorkTime();
                                      game.RunFrames(1);
                                      bool isOpen = BattleManager::Instance() && Scenes::Active().name == "Battle";
                                      if (isOpen && ++shown > 10) longest = std::max(longest, WorkTime() - began);
                                  };
                                  Crowd(game, measure);
                                  for (int i = 0; i < 60; i++) measure();
                                  return longest;
                              }};

} // namespace
