// What a won battle brings its hero: experience, gold, and an item or the choice of one. It depends on who was
// fought and on the battle's seed, never on how it was fought, and needs no scene.
#pragma once

#include "battle/flow/victory_popup_data.h"

class EncounterData;
class PlayerState;
class SeedSubSystem;

struct BattleRewards {
    // For the hero as the battle has made it. The item is its own at once, where there is room; experience and gold
    // come with Run::TakeVictory.
    static VictoryPopupData Take(EncounterData& encounter, PlayerState& hero, SeedSubSystem& random, bool& hasRoom);
};
