// The BattlePurpose of an arena round: sets it up, and books its win or loss.
#pragma once

#include "run/run_battle.h"

class ArenaBattle : public RunBattle {
public:
    void Prepare(BattleManager& battle) override;
    void Lost(BattleManager& battle) override;
    Task<> Leave(BattleManager& battle, bool won) override;

protected:
    void TakeRewards(BattleManager& battle) override;
};
