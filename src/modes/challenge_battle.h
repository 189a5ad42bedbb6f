// The battle of a riddle: its foes are as the riddle says, nothing is drawn after the first hand, and whoever hasn't
// won when the second round begins has lost.
#pragma once

#include "battle/flow/battle_purpose.h"
#include "engine/definition.h"

class Character;
class DailyChallengeData;

class ChallengeBattle : public BattlePurpose {
public:
    explicit ChallengeBattle(Shared<DailyChallengeData> challenge) : challenge(std::move(challenge)) {}

    void Prepare(BattleManager& battle) override;
    void Won(BattleManager& battle) override;
    void Lost(BattleManager& battle) override;
    Task<> Leave(BattleManager& battle, bool won) override;

private:
    void PrepareEnemies(BattleManager& battle) const;
    void MarkCards(Character& hero) const;
    void OnStartTurn(BattleManager& battle) const;

    const Shared<DailyChallengeData> challenge;
    bool hasPaid = false;
};
