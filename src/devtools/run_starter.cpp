/*
 * Makes a new hero with a seed and a map, and leads the game there by one of three ways: the story
 * map, the arena or a map of a named zone. Check tests the fields beforehand, because StartRun
 * uses the class and the zone it looks up without asking whether they exist.
 */
#include "devtools/run_starter.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "arena/arena_manager.h"
#include "core/account.h"
#include "core/current_run.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "map/map.h"
#include "run/owed_choices.h"
#include "tutorials/tutorial_manager.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(RunStarter, Component, zone, heroClass, seed, level, map, levelUp)

HeroRecord NewHeroOnMap(const std::string& heroClass, const std::string& seed, const std::string& zone, int level,
                        const std::string& map) {
    auto hero = SaveManager::CreateStateData(*Game().GetDeravClass(heroClass));
    // One seed goes to both the hero and the seed manager. It is set before the map is looked up
    // below, since an unnamed map depends on it.
    SeedManager::Instance()->StartNewRun(hero->GameSeed = seed);
    hero->zoneLevel = zone;
    hero->mapLevel = level;
    auto definition = ZoneManager::Instance()->GetZoneByName(zone);
    hero->MarkStartingCards();
    hero->currentMapData = map.empty() ? Map::GetMapDefinition(*definition, level, {}) : map;
    return hero;
}

void RunStarter::Check() const {
    if (!Game().GetDeravClass(heroClass)) throw std::runtime_error("there is no class " + heroClass);
    // These two words are no zones, so level and map don't matter for them.
    if (zone == "choose" || zone == "arena") return;
    auto definition = ZoneManager::Instance()->GetZoneByName(zone);
    if (!definition) throw std::runtime_error("there is no zone " + zone);
    int last = int(definition->mapDefinitions.size());
    // Levels count from 0 and one more than the list holds is allowed: with three definitions 0 to
    // 3 pass, and 4 throws.
    if (level > last) throw std::runtime_error("the last map of " + zone + " is " + std::to_string(last));
    if (!map.empty()) definition->GetMap(map); // throws when there is none
}

Task<> RunStarter::StartRun() {
    auto& game = Game();
    co_await Until([&game] { return game.Initialized(); });
    TutorialManager::isOn = false;
    if (zone == "choose") {
        auto hero = SaveManager::CreateStateData(*game.GetDeravClass(heroClass));
        hero->GameSeed = seed;
        game.saveManager->InitBaseState(hero);
        game.sceneTrantitionManager->ChangeScene(Scene::Overworld);
        co_return;
    }
    if (zone == "arena") {
        // An arena run that is already under way goes on as it is, whatever class is asked for
        // here.
        if (!ArenaManager::HasStateData()) ArenaManager::StartRun(*game.GetArenaDeravClass(heroClass), false);
        co_return ArenaManager::Instance()->ContinueRun();
    }
    auto hero = NewHeroOnMap(heroClass, seed, zone, level, map);
    if (auto definition = ZoneManager::Instance()->GetZoneByName(zone);
        definition->GetType().Is(TowerZoneDefinition::Type())) {
        // The kind, the tower's state and the difficulty are all set before the game continues
        // with this hero.
        hero->SetKind(RunKind::Tower);
        Account().AllTowerStates.push_back({.Champion = hero});
        TowerManager::Instance()->SetDifficulty(*hero, *definition);
    }
    game.ContinueGame(hero, true);
    if (!levelUp) co_return;
    // The level is given only when the map and the popups are there, as the choice is opened on
    // top of them.
    co_await Until([] { return Map::Instance() && Map::Instance()->currentMap && PopupManager::Instance(); });
    Hero().baseStats.Level++;
    OwedChoices::AskForNewLevel("LevelUpPopup");
}
