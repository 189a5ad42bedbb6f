// What a won battle brings its hero: experience, gold, and an item or the choice of one. It depends on who was
// fought and on the battle's seed, never on how it was fought, and needs no scene.
#pragma once

#include "battle/flow/victory_popup_data.h"

class EncounterData;
class PlayerState;
class SeedSubSystem;

struct BattleRewards {
    // The item is the hero's at once, where there is room; experience and gold are added with the battle's outcome.
    static VictoryPopupData Take(PlayerState& run, EncounterData& encounter, SeedSubSystem& random, bool& hasRoom);

    static int ExperienceToLevelUp(const PlayerState& run); // from the present level
};
