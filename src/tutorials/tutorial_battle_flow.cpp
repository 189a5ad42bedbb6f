// The lessons of battles: those of the tutorial run, and those about skills, statuses and several foes.
#include "app/popup_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/class_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/input.h"
#include "engine/ui/pointer_system.h"
#include "run/run.h"
#include "run/victory_popup.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_steps.h"

using enum TutorialType;

namespace {

TutorialManager& Lessons() { return *TutorialManager::Instance(); }

bool IsOver(const BattleManager& battle) { return battle.GetOutcome() != BattleManager::Outcome::None; }
bool HeroActs(const BattleManager& battle) {
    return battle.Player->isCurrentTurn && battle.Player->CanEndTurn() && !BattleManager::IsHeldUp() &&
           Input::Touches().empty(); // what lies under a finger may still strike
}
template <class Dialog> bool IsInFront() {
    return dynamic_cast<Dialog*>(PopupManager::Instance()->CurrentActivePopup()) != nullptr;
}

Task<> HeroActsOrAllIsOver(BattleManager& battle) {
    co_await Until([&] { return IsOver(battle) || HeroActs(battle); });
}

// Until everybody has taken their place and the hero may act.
Task<> BattleHasBegun(BattleManager& battle) {
    co_await HeroActsOrAllIsOver(battle);
    co_await Seconds(0.6f);
    co_await HeroActsOrAllIsOver(battle); // a dialog may have opened meanwhile: no lesson lies over another's
}

// Two energies on a card, the end of the turn, and what the next one brings.
Task<> TeachToFight(BattleManager& battle) {
    {
        // Before the first frame is seen, so that no other hand is dealt first.
        TutorialSteps::Prepare(*Lessons().GetTutorialData(Battle_Start_Step_1)->tutorialActions.at(0));
        TutorialSteps::Hidden endTurn(TutorialSteps::Find("Hero/Tray/EndTurn"));
        co_await BattleHasBegun(battle);
        co_await Lessons().Show(Battle_Start_Step_1);
        co_await HeroActsOrAllIsOver(battle); // the card strikes
    }
    if (!IsOver(battle)) co_await Lessons().Show(Battle_Start_Step_3);
    co_await HeroActsOrAllIsOver(battle);
    if (!IsOver(battle)) co_await Lessons().Show(Battle_Start_Step_4);
}

Task<> TeachToRead(BattleManager& battle) {
    co_await BattleHasBegun(battle);
    co_await Lessons().Show(Battle_Start_Step_ItemInfo);
    co_await HeroActsOrAllIsOver(battle); // the card has been read
    if (!IsOver(battle)) co_await Lessons().Show(Battle_Real_Step_1);
}

Task<> TeachToAim(BattleManager& battle) {
    if (battle.enemyBattleManager->EnemyAliveCount() < 2 || !Lessons().IsDue(Battle_Multiple_Enemies)) co_return;
    co_await Lessons().ShowOnce(Battle_Multiple_Enemies);
    battle.OnCharacterTapped(*battle.Player); // a tap on the foe that is aimed at already has opened its cards
}

// The three belong together: after an interruption the next victory explains them anew.
Task<> ExplainVictory(BattleManager& battle) {
    if (!Lessons().IsDue(Battle_Victory_Step_3)) co_return;
    co_await Until([] { return IsInFront<VictoryPopup>(); });
    {
        PointerSystem::Pause nobodyLeaves;
        co_await Seconds(1.2f); // it opens, and what was won flies in
    }
    co_await Until([] { return IsInFront<VictoryPopup>(); }); // a new level is chosen first
    co_await Lessons().Show(Battle_Victory_Step_1);
    co_await Lessons().Show(Battle_Victory_Step_2);
    if (battle.rewards.rewardItem) co_await Lessons().Show(Battle_Victory_Step_3);
    for (auto step : {Battle_Victory_Step_1, Battle_Victory_Step_2, Battle_Victory_Step_3})
        Lessons().CompleteTutorial(step);
}

// Whoever does nothing for a while is shown what could be done.
Task<> HintWhenIdle(BattleManager& battle) {
    constexpr float patience = 3.5f;
    auto& hero = *battle.Player;
    float idle = 0;
    while (!IsOver(battle)) {
        co_await NextFrame();
        bool isIdle = HeroActs(battle) && !TutorialManager::TutorialActive();
        idle = isIdle ? idle + Clock::deltaTime : 0;
        if (idle < patience) continue;
        bool canPlay = hero.hand->cardsInHand() > 0 && TutorialSteps::Find("Card");
        co_await Lessons().Show(canPlay ? Warrior_Tutorial_Idle_Use_Energy : Warrior_Tutorial_Idle_End_Turn);
        idle = 0;
    }
}

// A skill is explained when the player sees it work for the first time.
bool IsSkillWorthExplaining(TutorialType lesson, const SkillActivationProgress& meter) {
    switch (lesson) {
    case Thief_Tutorial:
    case Bard_Tutorial:
    case Paladin_Tutorial: return true;
    case Warrior_Tutorial: return meter.IsFulfilled();
    case Alchemist_Tutorial:
    case Berserker_Tutorial:
    case Sorcerer_Tutorial: return meter.currentDamageProgress > 0;
    default: return false;
    }
}

Task<> ExplainSkill(BattleManager& battle) {
    auto& hero = *battle.Player;
    auto lesson = hero.playerState->currentClassData()->tutorialType;
    if (TutorialManager::HasCompletedTutorial(lesson)) co_return;
    co_await Until([&] {
        return IsOver(battle) || (HeroActs(battle) && !TutorialManager::TutorialActive() &&
                                  IsSkillWorthExplaining(lesson, *hero.playerState->skillProgress));
    });
    if (!IsOver(battle)) co_await Lessons().ShowOnce(lesson);
}

// He has a word for everybody who wants to climb past him, each time.
bool IsAgainstTheOldChampion(const BattleManager& battle) {
    auto& enemies = battle.encounter->EnemyBrainInstance;
    return !enemies.empty() && enemies[0]->enemyID == "tower_warrior_unlock_enemy_derav";
}

bool ShowsStatus(const Character* fighter) { return fighter && !fighter->currentStats->statusEffects.empty(); }

Task<> ExplainStatus(BattleManager& battle) {
    if (TutorialManager::HasCompletedTutorial(Battle_Status_Effect_1)) co_return;
    co_await Until([&] {
        return IsOver(battle) || (HeroActs(battle) && !TutorialManager::TutorialActive() &&
                                  (ShowsStatus(battle.Player.Get()) || ShowsStatus(battle.Enemy())));
    });
    if (!IsOver(battle)) co_await Lessons().ShowOnce(Battle_Status_Effect_1);
}

} // namespace

Task<> TutorialFlows::InBattle(BattleManager& battle) {
    if (Game().IsPlayingTutorial()) battle.StartTask(HintWhenIdle(battle));
    if (Lessons().IsDue(Battle_Start_Step_1)) co_await TeachToFight(battle);
    else if (Lessons().IsDue(Battle_Start_Step_ItemInfo)) co_await TeachToRead(battle);
    else co_await BattleHasBegun(battle);
    if (IsAgainstTheOldChampion(battle)) co_await Lessons().Show(Battle_Warrior_Final);
    co_await TeachToAim(battle);
    battle.StartTask(ExplainSkill(battle));
    battle.StartTask(ExplainStatus(battle));
    co_await Until([&] { return IsOver(battle); });
    if (battle.GetOutcome() == BattleManager::Outcome::Won) co_await ExplainVictory(battle);
}
