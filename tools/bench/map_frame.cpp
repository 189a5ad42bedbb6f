// The largest map while the camera moves over it, and the way through a door.
#include <filesystem>

#include "benchmark.h"
#include "devtools/run_starter.h"
#include "map/map.h"
#include "map/map_camera.h"

namespace {

void StartRun(RunningGame& game) {
    // The starter gets its zone, level and map before any frame runs, and it is kept through the
    // change of the scene that starting a run brings.
    auto& starter = Object::Create("Run")->Add<RunStarter>();
    starter.GetObject().SurviveSceneChanges();
    starter.zone = "Loft_Easy";
    starter.level = 1;
    starter.map = "Map_Large_1";
    // The map object can be there before its currentMap is, so both are asked for, the instance
    // first because it may be null.
    auto started = [] { return Map::Instance() && Map::Instance()->currentMap; };
    for (int i = 0; i < 1000 && !started(); i++) game.RunFrames(1);
    if (!started()) throw std::runtime_error("the run doesn't start");
    game.RunFrames(120);
}

const Benchmark mapFrame{"frame of the largest map, without the graphics card", "ms", AtMost(3.3), [] {
                             RunningGame game;
                             StartRun(game);
                             auto& camera = Map::Instance()->mapCamera->GetTransform();
                             withoutGraphicsCard = true;
                             std::vector<double> times;
                             for (int i = 0; i < 300; i++) {
                                 // 150 steps of 0.08 lead 12 units away and 150 lead back, so the
                                 // camera ends about where it began. It is moved before the clock
                                 // starts: what counts is the frame that has to deal with it.
                                 camera.SetPosition(camera.Position() + vec3(0, 0, i < 150 ? 0.08f : -0.08f));
                                 double began = WorkTime();
                                 game.RunFrames(1);
                                 times.push_back(WorkTime() - began);
                             }
                             withoutGraphicsCard = false;
                             return Middle(times);
                         }};

} // namespace
