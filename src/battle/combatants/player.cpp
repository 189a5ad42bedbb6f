/*
 * Carries the hero's side of a battle, from the cloned run state to the inventory written back in
 * EndFight. SetupState has to come before Setup, which already reads the deck and the stats. From
 * then on StartTurn and EndTurn frame a turn: the hand for the next one is drawn as the current
 * one ends, and unspent energies are carried over as fury. Allies are held both here and in the
 * BattleManager, so spawning and death must change the two lists together.
 */
#include "battle/combatants/player.h"

#include "app/popup_manager.h"
#include "battle/combatants/battle_ally_character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/spawn_position.h"
#include "battle/flow/time_manager.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/confirm_end_turn_popup.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "items/inventory.h"
#include "items/item_critical_challenge.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"

REFLECTION_TYPE(Player, Character, endTurnButton, resurrectEffect)

std::string Player::ViewPrefab() const { return className; }

void Player::SetupState(const PlayerState& state) {
    IsPlayer = true;
    playerState = PlayerState::CloneFrom(state);
    // Points at the stats inside the clone and shares ownership of the whole clone, so a change to
    // currentStats is a change to playerState.
    currentStats = {playerState, &playerState->baseStats};
    className = playerState->playerClass;
    inventory->Setup(*playerState->currentInventory, this, currentStats, playerState->Rules().hasEnergyBonus);
    currentStats->FuryBar = 0;
    SetupSkill(currentStats->SkillLevel, true);
}

void Player::Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
                   const std::string& newClassName) {
    if (endTurnButton) {
        // autoAttack has to be settled before Setup, or the button shows for a hero that plays by
        // itself.
        endTurnButton->GetObject().SetActive(!autoAttack);
        endTurnButton->OnClick.Add(this, &Player::EndTurnCallback);
    }
    hand->Setup(this, playerState->EnergyDeck, true);
    Character::Setup(position, opponents, turnPlace, newClassName);
    hand->SetVisible(true);
    // The first hand is drawn here; later ones come from EndTurn or Resurrect.
    hand->DrawAction(currentStats->EnergyDraw());
    BattleManager::Instance()->enemyBattleManager->OnEnemySpawn.Add(this, &Player::OnEnemySpawn);
    AddTowerModsPowerUp();
}

void Player::OnEnemySpawn(Enemy* enemy, bool goesNext) { OnTargetSpawned(enemy, goesNext); }

// ---- Turns

void Player::SetEndTurnButton(bool interactable) {
    if (endTurnButton) endTurnButton->SetInteractable(interactable);
}

void Player::StartTurn() {
    TurnsPlayed++;
    // EndTurn left the number of unspent energies here: with two cards kept back, two points are
    // added to the bar.
    currentStats->FuryBar += EnergyRemaining;
    Character::StartTurn();
    SetEndTurnButton(true);
    // The base turn start comes first, and a hero that is dead after it gets no automatic turn.
    if (!autoAttack || !IsAlive()) return;
    GetTargetByLogic();
    AutoBattleRoutine = StartTask(AutomaticRunActions());
}

void Player::EndTurn() {
    currentStats->FuryBar = 0;
    // Counted before the hand is discarded; one line later it would be gone and no fury would
    // carry over.
    EnergyRemaining = hand->cardsInHand();
    hand->DiscardHand();
    hand->SetVisible(false);
    hand->DrawAction(currentStats->EnergyDraw());
    Character::EndTurn();
}

bool Player::CanStillPlay() const {
    auto items = Items();
    return hand->cardsInHand() > 0 && std::any_of(items.begin(), items.end(),
                                                  [](auto* item) { return !item->Exhausted() && item->CanBeFilled(); });
}

void Player::EndTurnCallback() {
    auto& energies = hand->energies;
    // An energy still in use blocks the button, since its effect has yet to arrive.
    bool onTheWay = std::any_of(energies.begin(), energies.end(), [](auto* energy) { return energy->IsBeenUse; });
    if (!isCurrentTurn || IsDead || onTheWay) return;
    // Off before the question opens, so a second click can't end the turn twice; OnConfirmEndTurn
    // switches it on again after a no.
    SetEndTurnButton(false);
    auto* dialogs = PopupManager::Instance();
    if (!dialogs || !CanStillPlay() || QuestionPopup::IsSpared(ConfirmEndTurnPopup::name))
        return Character::EndTurnCallback();
    dialogs->OpenPopup<ConfirmEndTurnPopup>(ConfirmEndTurnPopup::name)
        ->OnConfirmed.Add(this, &Player::OnConfirmEndTurn);
}

void Player::OnConfirmEndTurn(bool endTurn) {
    if (endTurn) return Character::EndTurnCallback();
    // Two yo-yo loops make one pulse, up to 1.2 and back, which points the player to the energies
    // still in hand.
    Tween::Scale(hand.Get(), 1.2f, 0.25f).Delay(0.7f).Loops(2, Loop::YoYo);
    SetEndTurnButton(true);
}

Task<> Player::BeforeAction(ItemAction& action) {
    // Without a challenge, without a UIView or in automatic play this stays null, and the base
    // handles the action.
    auto* challenge = action.challenge && UIView && !autoAttack ? UIView->ShowChallenge(action.challenge) : nullptr;
    if (!challenge) {
        co_await Character::BeforeAction(action);
        co_return;
    }
    // Also when the hero falls in the middle of it.
    struct Closing {
        Ref<Object> gesture;
        ~Closing() {
            if (gesture) gesture->Destroy();
        }
    } closing{&challenge->GetObject()};
    challenge->StartChallenge();
    // Time runs at a tenth while the player performs the gesture; the battle speed returns once it
    // is complete.
    TimeManager::SetupTime(0.1f);
    co_await Until([challenge] { return challenge->isComplete; });
    TimeManager::SetupBattleSpeed();
    currentItemUsed->itemInfo->ApplyChallenge(action, challenge->ChallengeMultiplayer);
}

// ---- Health

void Player::Shield(const ItemAction& action) {
    Character::Shield(action);
    // Raised after the base call, so the quests see the total shield and not just the part added
    // now.
    QuestEvents::Instance()->OnTotalShield.Raise(currentStats->CurrentShield);
}

void Player::UpdateHealth(float change, float effectiveness) {
    // Nobody loses the tutorial: the blow that would end it heals instead.
    if (change < 0 && currentStats->CurrentHP <= -change && playerState->Rules().kind == RunKind::Tutorial) {
        // With 5 health left, a change of -5 or -8 gets here and becomes plus MaxHP, while -4
        // passes unaltered.
        change = currentStats->MaxHP();
        OnRescued.Raise();
    }
    Character::UpdateHealth(change, effectiveness);
}

void Player::Resurrect(float healthToResurrectWith) {
    // Cleared first, so that the calls below deal with a living hero.
    IsDead = false;
    hand->DiscardHand();
    hand->SetVisible(true);
    hand->DrawAction(currentStats->EnergyDraw());
    inventory->ResetAllItemStatusEffects();
    RemoveAllStatusEffects();
    UpdateHealth(healthToResurrectWith, 1);
    if (View) {
        View->Resurrect();
        Tween::Scale(View, 1, 0.1f).From(0.25f);
        if (resurrectEffect) resurrectEffect.TryInstantiate(&View->GetObject());
    }
    auto& battle = *BattleManager::Instance();
    for (auto* enemy : battle.enemyBattleManager->Enemies) enemy->OnTargetSpawned(this, true);
    for (auto* ally : Allies) ally->AddAlly(this); // they let it go when it died
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnResurrect(*this); });
}

void Player::EndFight(bool win) {
    // Walks over a copy, as Allies may change meanwhile. The handler is taken off before the
    // ally's EndFight, so a death raised there no longer reaches AllyDiedHandler.
    for (auto* ally : std::vector(Allies)) {
        ally->OnDie.Remove(this, &Player::AllyDiedHandler);
        ally->EndFight(win);
    }
    playerState->currentInventory->OverrideState(*inventory->data);
    Character::EndFight(win);
    inventory->OnUseItem.RemoveAllOf(this);
}

void Player::PlayerReturnToMenu() {
    for (auto* ally : Allies) ally->OnDie.Remove(this, &Player::AllyDiedHandler);
}

// ---- Allies

Character* Player::SpawnAlly(const std::string& deravID, const std::string& deravName,
                             Shared<ClassScriptable> allyClass, std::shared_ptr<CharacterStats> stats,
                             std::shared_ptr<ItemData> items, bool goesNext) {
    auto& battle = *BattleManager::Instance();
    std::vector<Character*> living;
    std::copy_if(Allies.begin(), Allies.end(), std::back_inserter(living), [](auto* ally) { return ally->IsAlive(); });
    auto place = std::find_if(battle.playerAllyPositions.begin(), battle.playerAllyPositions.end(),
                              [](auto& position) { return position->IsFree(); });
    // Two living allies are the limit even if more places are free. Callers must expect null, and
    // nothing has been created by then.
    if (living.size() >= 2 || place == battle.playerAllyPositions.end()) return nullptr;

    auto* object = battle.allyTemplate.Instantiate(battle.battleAllyContainer.Get());
    auto* ally = object->Get<BattleAllyCharacter>();
    object->name = deravName;
    if (allyClass) ally->playerState = PlayerState::NewHero(*allyClass);
    ally->SetupDerav(deravID, deravName, stats, std::move(items));
    // A place without a turn position of its own borrows the hero's.
    auto& turnPlace = (*place)->turnPlace ? (*place)->turnPlace : battle.PlayerTurnPosition;
    ally->Setup((*place)->view.Get(), targets, turnPlace.Get(), "");
    (*place)->Character = ally;
    ally->SetAutoAttack(true);
    ally->OnDie.Add(this, &Player::AllyDiedHandler);
    battle.Allies.push_back(ally);

    AddAlly(ally);
    ally->AddAlly(this);
    // living was gathered before the newcomer joined, so it is not introduced to itself.
    for (auto* other : living) ally->AddAlly(other);
    ally->BattleStart();
    // Raised last, so listeners receive an ally that is placed, linked and started.
    OnAllySpawn.Raise(ally, goesNext);
    return ally;
}

void Player::AllyDiedHandler(Character* ally) {
    // Undoes the three registrations of SpawnAlly: the handler, the hero's list and the battle's
    // list.
    ally->OnDie.Remove(this, &Player::AllyDiedHandler);
    std::erase(Allies, ally);
    std::erase(BattleManager::Instance()->Allies, ally);
}
