/*
 * Makes the glow around the button appear once the player's hand has been empty for a while. Each
 * use of energy and each finished use animation restarts one waiting task, so that at most one
 * runs. The task shows the glow and takes it away again when the hand fills or the turn passes.
 */
#include "battle/view/end_turn_button.h"

#include "battle/combatants/player.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"

REFLECTION_TYPE(EndTurnButton, Component, vfxContainer, timeToWaitToStartPinging)

void EndTurnButton::Start() {
    auto* battle = BattleManager::Instance();
    if (!battle || !battle->Player) return;
    auto& hero = *battle->Player;
    hero.OnUseEnergy.Add(this, &EndTurnButton::TryPing);
    hero.OnFinishUseAnimation.Add(this, &EndTurnButton::TryPing);
}

void EndTurnButton::OnDisable() {
    if (auto* battle = BattleManager::Instance(); battle && battle->Player) {
        auto& hero = *battle->Player;
        hero.OnUseEnergy.RemoveAllOf(this);
        hero.OnFinishUseAnimation.RemoveAllOf(this);
    }
    StopPinging();
}

void EndTurnButton::TryPing() {
    StopPinging();
    energyWaitRoutine = StartTask(WaitAndPing());
}

Task<> EndTurnButton::WaitAndPing() {
    // Without this frame the hand would still count the energy just used and seem not to be empty.
    co_await NextFrame(); // the energy that was just used leaves the hand
    auto* battle = BattleManager::Instance();
    if (!vfxContainer || !battle || !battle->Player || !battle->Player->CanEndTurn()) co_return;
    auto hasNothingLeft = [&hero = *battle->Player] { return hero.isCurrentTurn && hero.hand->cardsInHand() == 0; };
    if (!hasNothingLeft()) co_return;
    co_await Seconds(timeToWaitToStartPinging);
    // Asked again, because the turn may have ended or the hand been filled during the wait.
    vfxContainer->SetActive(hasNothingLeft());
    co_await Until([&] { return !hasNothingLeft(); }); // his skill may draw some
    vfxContainer->SetActive(false);
}

void EndTurnButton::StopPinging() {
    // A stopped task never gets to its own last line, so the glow has to be put out here as well.
    StopTask(energyWaitRoutine);
    if (vfxContainer) vfxContainer->SetActive(false);
}
