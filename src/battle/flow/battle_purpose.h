// What a battle is fought for. Whoever starts one hands this over with the encounter, and so decides what is special
// about it and what its end means; the battle itself knows only turns, blows, and who is left standing.
//
//     class RiddleBattle : public BattlePurpose { ... };
//     Game().EncounterData = std::make_shared<EncounterData>(
//         Encounter{.enemies = foes, .environment = "DojoEnviroment", .purpose = std::make_shared<RiddleBattle>()});
#pragma once

#include "engine/task.h"

class BattleManager;
enum class Rising;

class BattlePurpose : public Referable {
public:
    virtual ~BattlePurpose() = default;

    virtual void Prepare(BattleManager&) {}  // everybody stands in place, nobody has acted
    virtual void HeroFell(BattleManager&) {} // he may still get up again
    virtual void HeroRose(Rising) {}

    // At once, so that a kill a moment later changes nothing: book and save what the end brings.
    virtual void Won(BattleManager& battle) = 0;
    virtual void Lost(BattleManager& battle) = 0;

    // The last blow has been watched: its dialogs, and the way out. Ends early when the player quits.
    virtual Task<> Leave(BattleManager& battle, bool won) = 0;
};
