/*
 * Creates a fresh hero of the tutorial class and starts its run in the tutorial zone.
 */
#include "run/tutorial_run.h"

#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "run/run.h"
#include "zones/zone_manager.h"

void StartTutorialRun(const std::string& seed) {
    auto& definition = *Game().GetDeravClass(PlayerClass::WARRIOR_TUTORIAL);
    auto hero = SaveManager::CreateStateData(definition);
    hero->skillActivationProgress = {0, float(definition.GetCurrentSkill(0)->targetDamageToActivate)};
    // RunResult::IsForNothing compares this seed to tell whether a tutorial run pays.
    hero->GameSeed = seed;
    Run::Start(hero, ZoneManager::Instance()->tutorialZoneDefinition);
}
