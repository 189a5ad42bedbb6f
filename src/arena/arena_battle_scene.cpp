/*
 * Introduces the opponent and gives the battle its crowd. The crowd's murmur runs as a task from
 * Start until OnBattleEnd, and that same task tells the damage handler whether the battle still
 * goes on.
 */
#include "arena/arena_battle_scene.h"

#include "app/audio_system.h"
#include "arena/arena_player_info.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/account.h"
#include "engine/sound/audio_source.h"

REFLECTION_TYPE(ArenaBattleManager, Component, enemyInfo)
REFLECTION_TYPE(ArenaCrowdControl, Component, crowdLoopClip, crowdShoutClip, damageToShout)

void ArenaBattleManager::Start() {
    auto& opponent = Account().arenaState.currentEnemy;
    // An opponent without a name counts as no real player, and the panel stays hidden.
    bool isPlayer = opponent && !opponent->playerName.empty();
    enemyInfo->GetObject().SetActive(isPlayer);
    if (isPlayer) enemyInfo->Setup(*opponent);
}

void ArenaCrowdControl::Start() {
    loopRoutine = StartTask(LoopRoutine());
    auto& battle = *Ref<BattleManager>(BattleManager::Instance());
    battle.OnBattleEnd.Add(this, &ArenaCrowdControl::OnBattleEnd);
    battle.Player->OnTakeDamage.Add(this, &ArenaCrowdControl::OnCharacterTakeDamage);
    for (auto* enemy : battle.enemyBattleManager->EnemiesAlive())
        enemy->OnTakeDamage.Add(this, &ArenaCrowdControl::OnCharacterTakeDamage);
}

Task<> ArenaCrowdControl::LoopRoutine() {
    constexpr float overlap = 0.2f;
    for (;;) {
        crowdLoopSource = AudioSystem::Play(crowdLoopClip, 0.15f, 1, false);
        // The next clip begins 0.2 seconds before this one ends: 8 seconds long, it is followed
        // after 7.8. The lower bound keeps an empty clip from looping without a pause.
        co_await UnscaledSeconds(std::max(crowdLoopClip.Length() - overlap, overlap));
    }
}

void ArenaCrowdControl::OnCharacterTakeDamage(float change) {
    if (!IsRunning(loopRoutine)) return; // the battle is over
    // Damage arrives as a negative change, so subtracting adds it up: two hits of -20 make 40,
    // which is above 35.
    currentDamage -= change;
    if (currentDamage > damageToShout) PlayShout();
    // Each hit restarts the wait, so a burst lasts as long as its hits follow within 0.1 seconds.
    StopTask(damageRoutine);
    damageRoutine = StartTask(DamageReset());
}

Task<> ArenaCrowdControl::DamageReset() {
    co_await Seconds(0.1f);
    currentDamage = 0;
}

void ArenaCrowdControl::PlayShout() {
    if (!crowdShoutSource || !crowdShoutSource->IsPlaying())
        crowdShoutSource = AudioSystem::Play(crowdShoutClip, 0.404f, 1, false);
}

void ArenaCrowdControl::OnBattleEnd() {
    for (auto& source : {crowdLoopSource, crowdShoutSource})
        if (source) source->Stop();
    // From here on damage is ignored. OnDisable comes here too, so this must bear being run twice.
    StopTask(loopRoutine);
}
