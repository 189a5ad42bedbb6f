// What makes the same enemy stronger in one battle than in another. An encounter notes it when it is made, for its
// own enemies and for all who are called into its battle.
#pragma once

#include <memory>
#include <vector>

#include "engine/definition.h"

class Perk;
class ZoneDefinition;

struct EnemyStrength {
    const ZoneDefinition* zone = nullptr; // none: as the enemy is written
    int mapLevel = 0;
    int floorsClimbed = 0;
    std::vector<Shared<Perk>> perksOfCurses; // what the hero's curses hand to the other side
};
