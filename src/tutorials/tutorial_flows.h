// Which lesson comes when, scene by scene. Each is a task of its scene, so that nothing of it outlives that.
#pragma once

#include "engine/task.h"

class BattleManager;
class Map;
struct TemplateRef;

namespace TutorialFlows {

Task<> InBattle(BattleManager& battle);
Task<> OnMap(Map& map, const TemplateRef& arrow);

} // namespace TutorialFlows
