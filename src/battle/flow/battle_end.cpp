// How a battle ends: victory with its rewards, defeat, or another chance for the hero.
#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/battle_ally_character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/flow/battle_events.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/time_manager.h"
#include "battle/flow/victory_dialogs.h"
#include "battle/view/battle_camera.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/reward_dialogs.h"
#include "core/run_dialogs.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/zone_definition.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "run/battle_rewards.h"
#include "run/owed_choices.h"
#include "run/run.h"
#include "tutorials/tutorial_manager.h"

namespace {

struct EnemyTrackData {
    std::string EnemyName;
    int EnemyLevel = 0;

    REFLECT(EnemyTrackData, void, EnemyName, EnemyLevel)
};
struct EnemiesTrackData {
    std::vector<EnemyTrackData> AllEnemiesTrackedData;

    REFLECT(EnemiesTrackData, void, AllEnemiesTrackedData)
};

constexpr std::array victoryTutorials{TutorialType::Battle_Victory_Step_1, TutorialType::Battle_Victory_Step_2,
                                      TutorialType::Battle_Victory_Step_3};

bool InArena() { return BattleManager::Instance()->run->encounter->arenaMode; }

// A dialog that may be missing, as in a battle without a screen.
template <class Dialog> Dialog* Open(const char* name, BasePopUp*& popup) {
    auto* dialogs = PopupManager::Instance();
    popup = nullptr;
    if (!dialogs || !Object::HasTemplate("Popups/" + std::string(name))) return nullptr;
    popup = dialogs->OpenPopup(name);
    return dynamic_cast<Dialog*>(popup);
}

} // namespace

static void StopMusic() {
    for (auto* music : {"Music/Battle", "Music/Boss Battle", "Music/Colliseum Battle"}) AudioSystem::Stop(music);
}

void BattleManager::TryStartWinCondition() {
    if (outcome == Outcome::None && enemyBattleManager->IsBeaten() && Player->IsAlive()) Win();
}

void BattleManager::Win() {
    outcome = Outcome::Won;
    Player->EndFight(true); // and its allies
    auto& died = enemyBattleManager->enemiesDied;
    if (!InArena() && !died.empty() && died.back()->View) died.back()->View->DropPrize();
    for (auto* summon : enemyBattleManager->EnemiesAlive()) summon->SuspendFight();
    StartTask(EndBattle(true));
    if (energyGrabbed) energyGrabbed->ReleaseEnergyWhenBattleEnds();
}

// ---- The hero falls

void BattleManager::OnDefeat(Character*) {
    auto& hero = *run->hero;
    bool resurrectionUsed = InArena() || hero.isChallenge || hero.isChampion || hero.hasResurrected;
    if (auto& record = Game().CurrentPlayerState(); record && run->IsSaved()) {
        EnemiesTrackData enemies;
        for (auto* enemy : enemyBattleManager->Enemies)
            enemies.AllEnemiesTrackedData.push_back({enemy->CharacterName(), enemy->currentStats->Level});
        record->DefeatedReason = ToSaveText(enemies);
    }
    bool tutorial = Player->className == NameOf(PlayerClass::WARRIOR_TUTORIAL);
    if (tutorial || (resurrectionUsed && !HasGuardianAngel())) {
        PlayerDied();
    } else {
        CloseDialogs();
        Player->SuspendFight();
        for (auto* ally : Player->Allies)
            if (ally->isCurrentTurn) ally->BreakOffTurn();
        enemyBattleManager->EndAllTurns();
        resurrection = StartTask(DieAndShowResurrectPopup());
    }
    if (energyGrabbed) energyGrabbed->ReleaseEnergyWhenBattleEnds();
}

// One revival in a run, whatever became of the ordinary one.
bool BattleManager::HasGuardianAngel() const {
    auto& hero = *Player->playerState;
    return !InArena() && !hero.isChallenge && Player->currentStats->HasGuardianAngelPerk() &&
           !hero.HasResurrectedGuardianAngelPerk;
}

void BattleManager::PlayerDied() {
    outcome = Outcome::Lost;
    StopMusic();
    AudioSystem::TriggerEvent("OnDefeat");
    enemyBattleManager->PlayerDied();
    Player->OnDie.Remove(this, &BattleManager::OnDefeat);
    Player->EndFight(false);
    StartTask(EndBattle(false));
}

Task<> BattleManager::DieAndShowResurrectPopup() {
    if (Player->View) Player->View->Die();
    StartTask(SlowmotionRoutine());
    co_await UnscaledSeconds(2);
    auto& hero = *Player->playerState;
    if (HasGuardianAngel()) {
        hero.HasResurrectedGuardianAngelPerk = run->hero->HasResurrectedGuardianAngelPerk = true;
        run->Save();
        ResurrectPlayer(Player->currentStats->MaxHP());
        co_return;
    }
    auto response = co_await WaitForResurrectResponse();
    if (response != ResurrectResponse::YES) {
        PlayerDied();
        co_return;
    }
    co_await UnscaledSeconds(1.5f);
    hero.DefeatedReason = run->hero->DefeatedReason = "";
    hero.hasResurrected = run->hero->hasResurrected = true;
    run->Save();
    ResurrectPlayer(std::ceil(Player->currentStats->MaxHP() * Game().ResurrectHPPercentage));
}

void BattleManager::ResurrectPlayer(float healthToResurrectWith) {
    slowmotionEffectShowed = false;
    Player->Resurrect(healthToResurrectWith);
    TryStartWinCondition();
    if (!enemyBattleManager->AllEnemiesDied()) {
        if (Enemy() && Enemy()->View) Enemy()->View->ReturnToStartingPostion();
        std::erase_if(OriginalCharactersTurnOrder, [](auto* each) { return !each->IsAlive(); });
        CharactersTurnOrder.assign(OriginalCharactersTurnOrder.begin(), OriginalCharactersTurnOrder.end());
        enemyBattleManager->StartPlayersTurn();
        ProcessNextTurn();
        enemyBattleManager->RefreshAllEnemiesPowerUpsIconsCreation();
    }
    GameEventSystem.Dispatch(OnPlayerResurrectedEvent());
}

Task<> BattleManager::SlowmotionRoutine() {
    auto* time = TimeManager::Instance();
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
        Player->Skill->OnEndBattleBeforeSaveState(*Player->playerState);
    }
    for (auto* ally : Allies)
        if (ally->UIView) ally->UIView->EndBattle();
    enemyBattleManager->EndBattle();
}

void BattleManager::OnReturnedToMenu() {
    StopTask(resurrection);
    Tasks::StopAllOf(this);
    if (victoryPopup) victoryPopup->OnBeforeClose.RemoveAllOf(this);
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
    hero.HasTakenDamage |= Player->HasTakenDamageDuringBattle;
    co_await SlowmotionRoutine();

    if (hero.isChallenge) {
        OnBeforeBattleEnd.Raise(); // the challenge goes on from here
    } else if (win) {
        QuestEvents::Instance()->OnBattlePreRewardsWon.Raise();
        TakeVictoryRewards();
        RaiseVictoryQuests(); // what they count is saved together with the victory
        co_await Seconds(1);
        CloseDialogs();
        if (InArena()) OnVictoryClosed(nullptr);
        else ShowCapturedSouls();
        OnBeforeBattleEnd.Raise();
    } else {
        QuestEvents::Instance()->OnHealed.Raise(Player->TotalHealedDuringBattle);
        co_await Seconds(1);
        CloseDialogs();
        OnBeforeBattleEnd.Raise();
        Game().FinishBattle(false, Scene::MapV2);
    }
    OnBattleEnd.Raise();
    StopMusic();
    GameEventSystem.RemoveEventListener(this, &BattleManager::AddSkillProgress);
}

void BattleManager::CloseDialogs() {
    if (auto* dialogs = PopupManager::Instance()) dialogs->CloseAllPopups(true);
}

void BattleManager::RaiseVictoryQuests() {
    for (auto* enemy : enemyBattleManager->enemiesDied)
        QuestEvents::Instance()->OnMosterKilled.Raise(enemy->Brain()->enemyID);
    if (run->encounter->IsBossEncounter)
        QuestEvents::Instance()->OnMonsterKilledInBossZoneByTurnsTaken.Raise(Player->TurnsPlayed);
    bool withPaladin =
        paladinAllyDefinition && std::any_of(Player->Allies.begin(), Player->Allies.end(), [&](auto* ally) {
            auto* helper = dynamic_cast<BattleAllyCharacter*>(ally);
            return helper && helper->DeravID == paladinAllyDefinition->id;
        });
    if (withPaladin) QuestEvents::Instance()->OnPaladinFightWon.Raise();
    QuestEvents::Instance()->OnHealed.Raise(Player->TotalHealedDuringBattle);
    QuestEvents::Instance()->OnBattleWon.Raise();
}

// ---- Rewards

void BattleManager::TakeVictoryRewards() {
    auto& hero = *Player->playerState;
    if (InArena()) return Game().features.arenaRoundWon.Raise(hero, rewards);

    hero.PendingNecronomiconTrappedSouls = std::exchange(CapturedSoulsToConfirm, {});
    bool hasRoom = true;
    rewards = BattleRewards::Take(*run, hero, BattleRandom(), hasRoom);
    if (!hasRoom) SetPendingReward(rewards.rewardItem);
    float gold = rewards.earnedGold + rewards.extraEarnedGold;
    if (Game().IsPlayingTutorial() && !IsVictoryTutorialDone()) TutorialRewardCache = {rewards.earnedExp, gold};
    else run->TakeVictory(&hero, rewards.earnedExp, gold);
}

bool BattleManager::IsVictoryTutorialDone() {
    return std::ranges::all_of(victoryTutorials, TutorialManager::HasCompletedTutorial);
}

void BattleManager::SetPendingReward(std::shared_ptr<const ItemScriptable> itemInfo) {
    pendingItemReward = std::move(itemInfo);
    if (auto& record = Game().CurrentPlayerState()) record->noSpacePendingItem = pendingItemReward->ItemID;
}

// ---- Dialogs of a victory, one after the other

void BattleManager::ShowCapturedSouls() {
    auto& hero = *run->hero;
    BasePopUp* popup = nullptr;
    if (hero.playerClass == NameOf(PlayerClass::NECROMANCER) && !hero.PendingNecronomiconTrappedSouls.empty())
        if (auto* dialog = Open<ICapturedSoulsDialog>("NecronomiconCapturedSoulsPopup", popup)) {
            dialog->Setup(ChosenCapturedSouls);
            popup->OnClose.Add(this, &BattleManager::ShowVictoryFlow);
            return;
        }
    ShowVictoryFlow(nullptr);
}

void BattleManager::ShowVictoryFlow(BasePopUp*) {
    auto& options = Player->playerState->PendingBattleRewardsPickItemOptions;
    BasePopUp* popup = nullptr;
    if (!options.empty())
        if (auto* dialog = Open<IPickItemDialog>("PickItemPopup", popup)) {
            std::vector<std::shared_ptr<ItemScriptable>> items;
            for (int id : options) items.push_back(ItemManager::GetClone(id));
            dialog->OnItemPicked.Add(this, &BattleManager::OnItemPicked);
            dialog->Setup(items, *run->hero);
            return;
        }
    ShowVictoryPopup();
}

void BattleManager::OnItemPicked(std::shared_ptr<const ItemScriptable> item) {
    rewards.rewardItem = std::move(item);
    // The choice is made: no state may offer it again.
    Player->playerState->PendingBattleRewardsPickItemOptions.clear();
    run->hero->PendingBattleRewardsPickItemOptions.clear();
    run->Save();
    ShowVictoryPopup();
}

void BattleManager::ShowVictoryPopup() {
    BasePopUp* popup = nullptr;
    auto* dialog = Open<IVictoryDialog>("VictoryPopup", popup);
    AudioSystem::TriggerEvent("OnWin");
    if (!dialog) return OnVictoryClosed(nullptr);
    victoryPopup = popup;
    dialog->Setup(*Player, rewards);
    dialog->OnExperienceBarFull.Add(this, &BattleManager::OnViewLevelUp);
    popup->OnBeforeClose.Add(this, &BattleManager::OnVictoryClosed);
}

void BattleManager::OnVictoryClosed(BasePopUp* closed) {
    if (closed) closed->OnBeforeClose.RemoveAllOf(this);
    BasePopUp* popup = nullptr;
    if (pendingItemReward)
        if (auto* dialog = Open<INoSpaceDialog>("NoSpacePopup", popup)) {
            dialog->SetupItem(ItemManager::GetClone(pendingItemReward->ItemID), *run->hero);
            popup->OnClose.Add(this, &BattleManager::LeaveAsWinner);
            return;
        }
    LeaveAsWinner(nullptr);
}

void BattleManager::LeaveAsWinner(BasePopUp*) {
    Game().FinishBattle(true, InArena() ? Scene::ArenaShop : Scene::MapV2);
}

// ---- The level-up, on the run state of the map

void BattleManager::OnViewLevelUp() {
    BasePopUp* popup = nullptr;
    auto* dialog = Open<ILevelUpDialog>("LevelUpPopupV2", popup);
    if (!dialog || !run->hero->currentClassData()) return ShowNewLevel(); // the choice stays open
    OwedChoices::OfferLevelUp(*dialog);
    dialog->OnLevelUpConfirmed.Add(this, &BattleManager::ShowNewLevel);
}

void BattleManager::ShowNewLevel() {
    auto& hero = *run->hero;
    if (auto* dialog = dynamic_cast<IVictoryDialog*>(victoryPopup.Get()))
        dialog->UpdateViewExp(hero.EXP, hero.ExperienceToLevelUp(), hero.baseStats.Level);
}
