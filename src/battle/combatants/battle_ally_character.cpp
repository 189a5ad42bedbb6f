/*
 * Drives a fighter on the hero's side through its setup, turns and death. SetupDerav has to run
 * before Setup, because it supplies the stats, the deck and the inventory that Setup's first hand
 * relies on. From then on events of the hero and of the enemy manager tell it about new fighters.
 * A hand is drawn at the end of a turn for the next one, so StartTurn finds it ready and only has
 * to start the automatic play.
 */
#include "battle/combatants/battle_ally_character.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "classes/skill_definition.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "perks/powerups/battle_power_up.h"

REFLECTION_TYPE(BattleAllyCharacter, Character, returnToYou)

std::string BattleAllyCharacter::ViewPrefab() const { return DeravName; }

static Player& Hero() { return *BattleManager::Instance()->Player; }

void BattleAllyCharacter::Start() {
    // The button is optional; without it the canvas group stays empty too, and FadeReturnButton
    // does nothing.
    if (!returnToYou) return;
    returnToYou->OnClick.Add(this, &BattleAllyCharacter::ReturnToYou);
    returnToYouCanvasGroup = returnToYou->Get<CanvasGroup>();
}

void BattleAllyCharacter::ReturnToYou() {
    if (Hero().View) BattleManager::Instance()->FocusCharacter(Hero());
}

void BattleAllyCharacter::FadeReturnButton(float alpha, float delay) {
    if (!returnToYouCanvasGroup) return;
    // Switched at once, not when the fade is over: a button that is fading out takes no more
    // clicks.
    returnToYouCanvasGroup->blocksRaycasts = alpha > 0;
    // EndTurn's fade waits 2 seconds. If the next turn starts sooner, it would otherwise bring the
    // button back in the middle of it.
    Tween::KillAll(returnToYouCanvasGroup);
    Tween::Fade(returnToYouCanvasGroup, alpha, 0.5f).Delay(delay);
}

void BattleAllyCharacter::SetupDerav(const std::string& deravID, const std::string& deravName,
                                     std::shared_ptr<CharacterStats> stats, std::shared_ptr<ItemData> itemData) {
    DeravID = deravID;
    DeravName = deravName;
    currentStats = std::move(stats);
    // Appends to the deck, so a second call would add these energies on top of the first ones.
    for (auto type : currentStats->EnergyDeckStored)
        EnergyDeck.push_back(EnergyManager::Instance().GetEnergy(type, ""));
    inventory->Setup(*itemData, this, currentStats, Hero().playerState->Rules().hasEnergyBonus);
}

void BattleAllyCharacter::Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
                                const std::string& newClassName) {
    // The hand needs its owner and deck before DrawAction below can draw from it.
    hand->Setup(this, EnergyDeck, true);
    Character::Setup(position, opponents, turnPlace, newClassName);
    hand->DrawAction(currentStats->EnergyDraw());
    Hero().OnAllySpawn.Add(this, &BattleAllyCharacter::OnAllySpawn);
    BattleManager::Instance()->enemyBattleManager->OnEnemySpawn.Add(this, &BattleAllyCharacter::OnEnemySpawn);
    AddTowerModsPowerUp();
    // Without a player state there is no skill level to set up, so the place for the skill is
    // hidden if the view has one.
    if (playerState) SetupSkill(playerState->baseStats.SkillLevel, false);
    else if (UIView && UIView->skillContainer) UIView->skillContainer->SetActive(false);
}

void BattleAllyCharacter::OnEnemySpawn(Enemy* enemy, bool goesNext) { OnTargetSpawned(enemy, goesNext); }

void BattleAllyCharacter::OnAllySpawn(Character* character, bool) {
    // The event can announce this very fighter, which must not become its own ally.
    if (character != this) AddAlly(character);
}

Character* BattleAllyCharacter::SpawnAlly(const std::string& deravID, const std::string& deravName,
                                          Shared<ClassScriptable> allyClass, std::shared_ptr<CharacterStats> stats,
                                          std::shared_ptr<ItemData> items, bool goesNext) {
    return Hero().SpawnAlly(deravID, deravName, std::move(allyClass), std::move(stats), std::move(items), goesNext);
}

void BattleAllyCharacter::StartTurn() {
    FadeReturnButton(0, 0);
    Character::StartTurn();
    // Asked after the base class has begun the turn, since the fighter may not have survived that.
    if (!autoAttack || !IsAlive()) return;
    // The target has to be chosen before the automatic play starts.
    GetTargetByLogic();
    AutoBattleRoutine = StartTask(AutomaticRunActions());
}

void BattleAllyCharacter::EndTurn() {
    Character::EndTurn();
    // Counted before the discard, which empties the hand.
    EnergyRemaining = hand->cardsInHand();
    hand->DiscardHand();
    hand->DrawAction(currentStats->EnergyDraw());
    FadeReturnButton(1, 2);
}

void BattleAllyCharacter::Kill() {
    // A second call must not end the turn or the fight again.
    if (IsDead) return;
    Character::Kill();
    // Dying in its own turn, it has to end that turn itself.
    if (isCurrentTurn) EndTurn();
    EndFight(false);
    // The fight is already over for it at this point; only the view is left to hide, if there is
    // one.
    if (!UIView) return;
    UIView->HideUI(false);
    UIView->HideHP();
}
