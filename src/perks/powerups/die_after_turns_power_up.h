// Its holder leaves the battle after so many turns.
#pragma once

#include "perks/powerups/battle_power_up.h"

class DieAfterTurnsPowerUp : public BattlePowerUp {
public:
    REFLECTED_TYPE(DieAfterTurnsPowerUp)

    int TurnDelay = 1;
    bool DeathTriggered = false; // the holder's end was its doing

    std::string IconCount() const override;
    void OnBattleStart(Character&) override { currentTurn = 0; }
    void OnStartTurnPostEffects(Character& character) override;

protected:
    TextArguments DescriptionArguments() const override { return {TurnDelay - 1}; } // that it has

private:
    int currentTurn = 0;
};
