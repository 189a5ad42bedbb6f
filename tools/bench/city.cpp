// The city with all its buildings: how long it takes to open, and a frame while its panels change.
#include "benchmark.h"
#include "city/city_manager.h"
#include "core/game_manager.h"
#include "core/game_state.h"

namespace {

// The time of the frame that builds the scene.
double OpenCity(RunningGame& game) {
    auto& manager = *GameManager::Instance();
    // The account is dereferenced right after this, so frames run until the manager says it is
    // initialized, 1000 at most.
    for (int i = 0; i < 1000 && !manager.Initialized(); i++) game.RunFrames(1);
    auto& account = *manager.CurrentGameState();
    account.TutorialsCompleted = {1};
    account.thiefUnlocked = account.sorcererUnlocked = true;
    account.TownHallUpgrades.PurchasedUpgrades = {38614, 38618, 38620, 454366, 32964};
    manager.GoToCity();
    for (int i = 0; i < 1000; i++) {
        // The clock starts anew before each frame. If the city is there after the 40th, the result
        // is the time of that one alone, without the 39 before it.
        double began = WorkTime();
        game.RunFrames(1);
        if (CityManager::Instance()) return WorkTime() - began;
    }
    throw std::runtime_error("the city doesn't open");
}

const Benchmark opening{"the city opens", "ms", AtMost(300), [] {
                            RunningGame game;
                            return OpenCity(game);
                        }};

const Benchmark cityFrame{"frame of the city, without the graphics card", "ms", AtMost(3.3), [] {
                              RunningGame game;
                              OpenCity(game);
                              // These 180 frames go by untimed, so that what the opening still
                              // sets off stays out of the figures.
                              game.RunFrames(180);
                              // Set only after the opening, which may throw, and taken back before
                              // the return: the flag doesn't belong to this game and would stay on
                              // for whatever runs next.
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
