#include "run/tutorial_run.h"

#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/save_manager.h"
#include "map/zone_manager.h"

HeroRecord NewTutorialHero(const std::string& seed) {
    auto& game = Game();
    auto& definition = *game.GetDeravClass(PlayerClass::WARRIOR_TUTORIAL);
    auto hero = SaveManager::CreateStateData(definition);
    hero->skillActivationProgress = {0, float(definition.GetCurrentSkill(0)->targetDamageToActivate)};
    hero->zoneLevel = ZoneManager::Instance()->tutorialZoneDefinition->name;
    hero->currentMapData = "Tutorial_Zone";
    hero->GameSeed = seed;
    game.saveManager->InitBaseState(hero);
    game.CurrentGameState()->currentDeravState = hero;
    return hero;
}
