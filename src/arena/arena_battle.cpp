/*
 * Ties an arena round into the flow of a run's battle. TakeRewards books a win and Lost a defeat,
 * both through ArenaManager::FinishRound, and Leave then chooses where to go by whether the arena
 * still has state.
 */
#include "arena/arena_battle.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "arena/arena_manager.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "core/game_manager.h"

void ArenaBattle::Prepare(BattleManager& battle) {
    auto* hud = battle.Player->GetObject().Parent();
    // Spectators are decoration: without a PopupManager, or if they can't be made, the battle
    // starts without them.
    auto* spectators = PopupManager::Instance() ? Object::TryInstantiate("Arena/Spectators", hud) : nullptr;
    if (spectators) spectators->SetAsFirst(); // the turn's banner slides over the rival's name
}

void ArenaBattle::TakeRewards(BattleManager& battle) { ArenaManager::FinishRound(*battle.Player->playerState, true); }

void ArenaBattle::Lost(BattleManager& battle) {
    RunBattle::Lost(battle);
    ArenaManager::FinishRound(*battle.Player->playerState, false);
}

Task<> ArenaBattle::Leave(BattleManager&, bool) {
    if (ArenaManager::HasStateData()) Game().sceneTrantitionManager->ChangeScene(Scene::ArenaShop);
    else ArenaManager::ReturnToCity(); // the league's week has ended meanwhile, and the run with it
    co_return;
}
