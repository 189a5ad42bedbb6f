// A battle on the way of a run: it pays, asks for what it has left to choose, and leads back to the map; or it ends
// the run.
#pragma once

#include "battle/flow/battle_purpose.h"

class RunBattle : public BattlePurpose {
public:
    void HeroFell(BattleManager& battle) override;
    void HeroRose(Rising by) override;
    void Won(BattleManager& battle) override;
    void Lost(BattleManager& battle) override;
    Task<> Leave(BattleManager& battle, bool won) override;

protected:
    virtual void TakeRewards(BattleManager& battle);

private:
    static void RaiseVictoryQuests(BattleManager& battle);
    Task<> Celebrate(BattleManager& battle); // ends when the player has seen it all
};
