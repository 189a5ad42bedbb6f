// A round of the arena: what its end means.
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
