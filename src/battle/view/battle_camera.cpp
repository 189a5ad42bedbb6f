#include "battle/view/battle_camera.h"

#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"

REFLECTION_TYPE(BattleCamera, Component, PlayerPositions, PlayerInventoryOpenPositions, PlayerPetPosition,
                EnemyPetPositions, EnemyPositions, curve)

static constexpr float glideSeconds = 0.8f;

void BattleCamera::Setup(Player& newPlayer) {
    player = &newPlayer;
    newPlayer.OnStartTurn.Add(this, &BattleCamera::OnPlayerStartTurn);
    BattleManager::Instance()->enemyBattleManager->OnEnemiesTurnStart.Add(this, &BattleCamera::OnEnemiesStartTurn);
}

bool BattleCamera::HasCompany() const {
    auto& side = BattleManager::Instance()->Allies;
    return std::count_if(side.begin(), side.end(), [](auto* ally) { return ally->IsAlive(); }) >= 2;
}

void BattleCamera::OnPlayerStartTurn() {
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    player->OnChangeTarget.Add(this, &BattleCamera::OnPlayerChangeTarget);
    OnPlayerChangeTarget(player->Target);
}

void BattleCamera::OnPlayerChangeTarget(Character*) {
    bool looksAtItems = BattleManager::Instance()->enemyBattleManager->playerOpensEnemyInventory;
    auto& framing = HasCompany() ? PlayerPetPosition : looksAtItems ? PlayerInventoryOpenPositions : PlayerPositions;
    if (framing) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::OnEnemiesStartTurn() {
    player->OnChangeTarget.Remove(this, &BattleCamera::OnPlayerChangeTarget);
    if (auto& framing = HasCompany() ? EnemyPetPositions : EnemyPositions) MoveToPosition(*framing, glideSeconds);
}

void BattleCamera::MoveToPosition(Transform& to, float time) {
    Tween::KillAll(this);
    moving = Tween::Move(this, to.Position(), time).Ease(curve);
    Tween::RotateWorld(this, to.Rotation(), time).Ease(curve);
}

void BattleCamera::PunchPosition(vec3 force, float time) {
    if (moving.IsPlaying() || punchTween.IsPlaying()) return;
    punchTween = Tween::PunchRotation(this, force, time);
}
