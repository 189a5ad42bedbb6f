// Which lesson comes when, scene by scene. Each is a task of its scene, so that nothing of it outlives that.
#pragma once

#include "engine/definition.h"
#include "engine/task.h"

class BattleManager;
class CityFeatureDefinition;
class CityManager;
class Map;
struct TemplateRef;
enum class TutorialType : int;

namespace TutorialFlows {

Task<> InBattle(BattleManager& battle);
Task<> OnMap(Map& map, const TemplateRef& arrow);
Task<> InCity(CityManager& city);
Task<> Introduce(TutorialType lesson); // what has just opened, with all that belongs to it

Task<> Calm(); // until nothing else wants the player

// That the next lesson of the city speaks about, so that it is open when the player arrives; or none.
Shared<CityFeatureDefinition> AwaitedFeature();

// Asked for again
void ReTriggerShrine();
void ResetAndPlayArenaTutorial();

} // namespace TutorialFlows
