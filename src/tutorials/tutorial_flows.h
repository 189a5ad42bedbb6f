// The order of the lessons in a battle, on the map and in the city. TutorialManager starts each flow as a task of a
// component of that scene, so the flow ends when the scene does.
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
Task<> Introduce(TutorialType lesson); // the lessons of a screen that has just opened

Task<> Calm(); // waits until no dialog, lesson or animation keeps the player busy

// The building that the next lesson of the city speaks about, or none. The city opens its panel on arrival.
Shared<CityFeatureDefinition> AwaitedFeature();

// The help buttons of the Basin and of the arena show their lessons again.
void ReTriggerShrine();
void ResetAndPlayArenaTutorial();

} // namespace TutorialFlows
