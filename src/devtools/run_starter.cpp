#include "devtools/run_starter.h"

#include "app/scene_transition_manager.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "map/map.h"
#include "map/zone_manager.h"

REFLECTION_TYPE(RunStarter, Component, zone, heroClass, seed, level, map)

void RunStarter::Check() const {
    if (zone != "choose" && !ZoneManager::Instance()->GetZoneByName(zone))
        throw std::runtime_error("there is no zone " + zone);
    if (!GameManager::Instance()->GetDeravClass(heroClass)) throw std::runtime_error("there is no class " + heroClass);
}

Task<> RunStarter::StartRun() {
    auto& game = *GameManager::Instance();
    co_await Until([&game] { return game.Initialized(); });
    auto hero = game.GetDeravClass(heroClass);
    auto record = SaveManager::CreateStateData(*hero);
    record->GameSeed = seed;
    if (zone == "choose") {
        game.saveManager->InitBaseState(record);
        game.sceneTrantitionManager->ChangeScene(Scene::Overworld);
        co_return;
    }
    auto definition = ZoneManager::Instance()->GetZoneByName(zone);
    record->zoneLevel = zone;
    record->mapLevel = level;
    SeedManager::Instance()->StartNewRun(seed);
    record->currentMapData = map.empty() ? Map::GetMapDefinition(*definition, level, {}) : map;
    game.ContinueGame(record, true);
}
