/*
 * Counts the starts of its living holder's turns and, on reaching TurnDelay, sets its health
 * straight to zero.
 */
#include "perks/powerups/die_after_turns_power_up.h"

#include "battle/combatants/character.h"
#include "engine/numbers.h"

REFLECTION_TYPE(DieAfterTurnsPowerUp, BattlePowerUp, TurnDelay)

std::string DieAfterTurnsPowerUp::IconCount() const { return NumberText(TurnDelay - 1 - currentTurn); }

void DieAfterTurnsPowerUp::OnStartTurnPostEffects(Character& character) {
    if (!character.IsAlive()) return;
    // With TurnDelay 3 the icon shows 2, 1, 0, and the third start ends it.
    if (++currentTurn >= TurnDelay) {
        currentTurn = 0;
        DeathTriggered = true;
        character.currentStats->CurrentHP = 0;
    }
    character.UpdateStatus();
}
