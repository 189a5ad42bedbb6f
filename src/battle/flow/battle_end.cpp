// How a battle ends: victory with its rewards, defeat, or another chance for the hero.
#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/flow/battle_events.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_purpose.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/time_manager.h"
#include "battle/view/battle_camera.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/run_dialogs.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"

static void StopMusic() {
    for (auto* music : {"Music/Battle", "Music/Boss Battle", "Music/Colliseum Battle"}) AudioSystem::Stop(music);
}

void BattleManager::TryStartWinCondition() {
    // If the hero falls along with the last enemy, nothing is won yet. ResurrectPlayer asks again
    // once he is up.
    if (outcome == Outcome::None && enemyBattleManager->IsBeaten() && Player->IsAlive()) Win();
}

void BattleManager::Win() {
    // Set first, so that a further call of TryStartWinCondition or Lose finds the battle decided.
    outcome = Outcome::Won;
    Player->EndFight(true); // and its allies
    auto& died = enemyBattleManager->enemiesDied;
    // With three dead and one captured, 3 > 1 pays; with one dead who was captured, 1 > 1 doesn't.
    // When it holds, the list has at least one entry, which died.back() below needs.
    bool pays = died.size() > CapturedSoulsToConfirm.size(); // a guest brings no gold
    if (Player->playerState->Rules().hasMap && pays && died.back()->View) died.back()->View->DropPrize();
    for (auto* summon : enemyBattleManager->EnemiesAlive()) summon->SuspendFight();
    StartTask(EndBattle(true));
    if (energyGrabbed) energyGrabbed->ReleaseEnergyWhenBattleEnds();
}

// ---- The hero falls

void BattleManager::OnDefeat(Character*) {
    purpose->HeroFell(*this);
    // Only a hero without any way to rise loses at once. Otherwise the outcome stays open: all
    // turns are stopped and DieAndShowResurrectPopup decides.
    if (!Player->playerState->MayRise() && !Player->playerState->HasSpareDrop()) {
        Lose();
    } else {
        CloseDialogs();
        Player->SuspendFight();
        for (auto* ally : Player->Allies)
            if (ally->isCurrentTurn) ally->BreakOffTurn();
        enemyBattleManager->EndAllTurns();
        // The task is kept so that OnReturnedToMenu can stop it while the question is still open.
        resurrection = StartTask(DieAndShowResurrectPopup());
    }
    if (energyGrabbed) energyGrabbed->ReleaseEnergyWhenBattleEnds();
}

void BattleManager::Lose() {
    if (outcome != Outcome::None) return;
    outcome = Outcome::Lost;
    StopMusic();
    AudioSystem::TriggerEvent("OnDefeat");
    enemyBattleManager->PlayerDied();
    // Unbound before the hero's fight is ended, so that this can't lead into OnDefeat again.
    Player->OnDie.Remove(this, &BattleManager::OnDefeat);
    if (Player->IsAlive()) Player->SuspendFight(); // beaten by the rules of this battle
    else Player->EndFight(false);
    StartTask(EndBattle(false));
}

Task<> BattleManager::DieAndShowResurrectPopup() {
    if (Player->View) Player->View->Die();
    StartTask(SlowmotionRoutine());
    // Counted in unscaled time, because the slow motion started above would stretch an ordinary
    // wait.
    co_await UnscaledSeconds(2);
    CloseDialogs(); // what was opened while he fell
    auto& hero = *Player->playerState;
    // A spare drop is spent without asking and gives back full health. Rising by wish needs a YES
    // and gives only what HPAfterRising works out.
    if (hero.HasSpareDrop()) {
        hero.Rise(Rising::BySpareDrop);
        purpose->HeroRose(Rising::BySpareDrop);
        ResurrectPlayer(Player->currentStats->MaxHP());
        co_return;
    }
    auto response = co_await WaitForResurrectResponse();
    if (response != ResurrectResponse::YES) {
        Lose();
        co_return;
    }
    co_await UnscaledSeconds(1.5f);
    hero.Rise(Rising::ByWish);
    purpose->HeroRose(Rising::ByWish);
    ResurrectPlayer(HPAfterRising(Player->currentStats->MaxHP()));
}

void BattleManager::ResurrectPlayer(float healthToResurrectWith) {
    // Lets the slow motion play again at the next fall or at the end of the battle.
    slowmotionEffectShowed = false;
    Player->Resurrect(healthToResurrectWith);
    TryStartWinCondition();
    if (!enemyBattleManager->AllEnemiesDied()) {
        if (Enemy() && Enemy()->View) Enemy()->View->ReturnToStartingPostion();
        std::erase_if(OriginalCharactersTurnOrder, [](auto* each) { return !each->IsAlive(); });
        // The interrupted round isn't resumed. The queue is filled anew from the living, so the
        // turns start over with the first in the order.
        CharactersTurnOrder.assign(OriginalCharactersTurnOrder.begin(), OriginalCharactersTurnOrder.end());
        enemyBattleManager->StartPlayersTurn();
        ProcessNextTurn();
    }
    GameEventSystem.Dispatch(OnPlayerResurrectedEvent());
}

Task<> BattleManager::SlowmotionRoutine() {
    auto* time = TimeManager::Instance();
    // The first call sets the flag and plays the effect; later ones wait a single frame. So a
    // defeat that already showed it when the hero fell doesn't repeat it in EndBattle.
    if (std::exchange(slowmotionEffectShowed, true) || !time) {
        co_await NextFrame();
        co_return;
    }
    if (slomotionEffect) {
        slomotionEffect->GetObject().SetActive(true);
        Tween::Fade(slomotionEffect, 1, 0.1f).From(0);
    }
    co_await time->SlomotionRoutine(2.5f);
    if (slomotionEffect) Tween::Fade(slomotionEffect, 0, 1).OnComplete(this, &BattleManager::HideSlowmotionEffect);
}

void BattleManager::HideSlowmotionEffect() { slomotionEffect->GetObject().SetActive(false); }

// ---- The end

void BattleManager::CloseFight() {
    CloseDialogs(); // nobody ends the turn or leaves any more
    TimeManager::SetupTime(1);
    UnbindTurns();
    GameEventSystem.Dispatch(EndBattleEvent());
    Player->OnDie.Remove(this, &BattleManager::OnDefeat);
    enemyBattleManager->UnbindEnemies();
    if (Player->Skill) {
        Player->Skill->Unbind();
        // Comes before EndBattle books the result, so whatever the skill writes into the state is
        // there by then.
        Player->Skill->OnEndBattleBeforeSaveState(*Player->playerState);
    }
    for (auto* ally : Allies)
        if (ally->UIView) ally->UIView->EndBattle();
    enemyBattleManager->EndBattle();
}

void BattleManager::OnReturnedToMenu() {
    StopTask(resurrection);
    Tasks::StopAllOf(this);
    // A decided battle is closed by EndBattle, so only an undecided one has to be closed here.
    if (outcome == Outcome::None) CloseFight();
    Player->PlayerReturnToMenu();
    if (auto* dialogs = PopupManager::Instance()) dialogs->CloseAllPopups(true);
    StopMusic();
}

Task<> BattleManager::EndBattle(bool win) {
    if (settingsButton) settingsButton->GetObject().SetActive(false); // quitting now would end the battle twice
    auto& hero = *Player->playerState;
    hero.CameFromBattle = true;
    CloseFight();
    if (auto* camera = BattleCamera::Instance()) camera->PunchPosition({-2, 0, 0}, 0.1f);
    // Only adds to the mark: damage taken in an earlier battle stays noted after one without any.
    hero.HasTakenDamage |= Player->HasTakenDamageDuringBattle;
    // Nobody acts any more. Booked before it is watched: from here on a kill changes nothing.
    if (win) purpose->Won(*this);
    else purpose->Lost(*this);
    // From now on LiveState gives null, so nobody takes the hero's state from this battle any
    // more.
    isBooked = true;
    co_await SlowmotionRoutine();
    StopMusic(); // before it gets its pitch back
    co_await Seconds(1);
    CloseDialogs();
    OnBeforeBattleEnd.Raise();
    // Started but not awaited: OnBattleEnd is raised without waiting until leaving is done.
    StartTask(purpose->Leave(*this, win));
    OnBattleEnd.Raise();
    GameEventSystem.RemoveEventListener(this, &BattleManager::AddSkillProgress);
}

void BattleManager::CloseDialogs() {
    if (auto* dialogs = PopupManager::Instance()) dialogs->CloseAllPopups(true);
}
