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
    hero.OnStartTurn.Add(this, &EndTurnButton::StopPinging);
    hero.OnEndTurn.Add(this, &EndTurnButton::StopPinging);
}

void EndTurnButton::OnDisable() {
    if (auto* battle = BattleManager::Instance(); battle && battle->Player) {
        auto& hero = *battle->Player;
        hero.OnUseEnergy.RemoveAllOf(this);
        hero.OnFinishUseAnimation.RemoveAllOf(this);
        hero.OnStartTurn.RemoveAllOf(this);
        hero.OnEndTurn.RemoveAllOf(this);
    }
    StopPinging();
}

void EndTurnButton::TryPing() {
    StopTask(energyWaitRoutine);
    energyWaitRoutine = StartTask(WaitAndPing());
}

Task<> EndTurnButton::WaitAndPing() {
    co_await NextFrame(); // the energy that was just used leaves the hand
    auto* battle = BattleManager::Instance();
    if (!battle || !battle->Player || !battle->Player->CanEndTurn()) co_return;
    if (battle->Player->hand->cardsInHand() > 0) co_return;
    co_await Seconds(timeToWaitToStartPinging);
    if (vfxContainer) vfxContainer->SetActive(true);
}

void EndTurnButton::StopPinging() {
    StopTask(energyWaitRoutine);
    if (vfxContainer) vfxContainer->SetActive(false);
}
