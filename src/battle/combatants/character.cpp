/*
 * Builds a combatant for a battle, leads it through its turns and takes it out of the fight again.
 * Setup copies the power-ups of the stat block into battle lists in trigger order; BattleStart,
 * StartTurn and EndTurn walk those lists, so Setup has to come first. A turn can end through
 * EndTurnCallback, the brain or AutomaticRunActions, which lead to EndTurn, whose event hands over
 * to the next combatant. Winning, losing, suspending and breaking off share LeaveFight, which
 * stops the routines and empties the item queue.
 */
#include "battle/combatants/character.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "classes/battle_skill_ui.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/seed_manager.h"
#include "core/weighted_list.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/log.h"
#include "items/inventory.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(Character, Component, UIView, inventory, hand)

Character::Character() = default;
Character::~Character() = default;

// Without a run state the name stands in, so two such combatants of the same name can't be told
// apart by this ID.
std::string Character::EventID() const { return playerState ? playerState->id : CharacterName(); }

// Nothing may be queued, in use or held back by a lock. EndTurnCallback tests this once and
// otherwise leaves it to WaitToEndTurn to poll it.
bool Character::CanEndTurn() const {
    return UsedItems.empty() && !IsAttacking() && lockItemUses.empty() && !BattleManager::IsUndecided();
}

// A list of its own, so a loop over it isn't disturbed when the slots of the grid change
// meanwhile. It is empty without an inventory.
std::vector<Item*> Character::Items() const {
    std::vector<Item*> items;
    if (!inventory) return items;
    items.reserve(inventory->currentItems.size());
    for (auto& [slot, item] : inventory->currentItems) items.push_back(item);
    return items;
}

// ---- Set-up

template <class T> static void SortByTriggerOrder(std::vector<T>& powerUps) {
    // Highest number first, and equals keep their order: 1, 5a, 5b becomes 5a, 5b, 1. The order
    // matters because EachPowerUp calls the hooks in list order.
    std::stable_sort(powerUps.begin(), powerUps.end(),
                     [](auto& a, auto& b) { return a->TriggerOrderNumber > b->TriggerOrderNumber; });
}

// The inventory must be in place before this call, while position may be null, which leaves the
// combatant without a view.
void Character::Setup(Transform* position, const std::vector<Character*>& opponents, Transform* turnPlace,
                      const std::string& newClassName) {
    targets = opponents;
    // Each subscription here is taken back in OnAnyTargetDie.
    for (auto* target : targets) target->OnDie.Add(this, &Character::OnAnyTargetDie);
    if (!targets.empty()) SetTarget(targets[0]);

    if (position) CreateView(*position, turnPlace);
    if (UIView) UIView->Setup(*this);

    inventory->OnUseItem.Add(this, &Character::UseItemCallback);
    inventory->OnUseItem.Add(this, &Character::OnItemUsed);
    SetupBattleBrain();

    // Sorted before they are added, since AddBattlePowerUp only appends. One that is added later
    // in the battle comes last, whatever its number.
    auto owned = currentStats->GetAllBattlePowerUps();
    SortByTriggerOrder(owned);
    for (auto& powerUp : owned) AddBattlePowerUp(*powerUp);
    // These are second copies, made after the first were set up. What changes in an entry of
    // battlePowerups afterwards doesn't show in its twin here.
    for (auto& powerUp : battlePowerups)
        if (auto* changesItems = dynamic_cast<ItemPowerUp*>(powerUp.get()))
            itemsPowerUps.push_back(Copy(*changesItems));
    SortByTriggerOrder(itemsPowerUps);
    for (auto& powerUp : currentStats->GetAllStatsPowerUps()) {
        statsPowerUps.push_back(Copy(*powerUp));
        // The icon list holds plain pointers. They stay valid while statsPowerUps grows, because
        // the vector moves the shared pointers and not the power-ups themselves.
        if (auto* icon = dynamic_cast<IPowerUpBattleIcon*>(statsPowerUps.back().get()))
            battleIconsPowerups.push_back(icon);
    }

    BindCurrentInventoryItems();
    className = newClassName;
    OnSetup.Raise();
}

void Character::CreateView(Transform& position, Transform* turnPlace) {
    View = BattleCharacterView::Create(ViewPrefab(), position.GetObject());
    if (!View) return;
    if (playerState)
        CharacterSkinVariation::Dress(View->GetObject(), playerState->playerClass,
                                      playerState->PlayerDeravSkinSelection);
    View->Setup(*this, turnPlace);
}

// Setup runs before the copy is listed, so no walk over the power-ups can reach one that isn't set
// up. The icon list only borrows the pointer; battlePowerups keeps the object alive.
void Character::AddBattlePowerUp(const BattlePowerUp& definition) {
    auto powerUp = Copy(definition);
    powerUp->Setup(*this);
    battlePowerups.push_back(powerUp);
    battleIconsPowerups.push_back(powerUp.get());
}

// Reads the run of the current player, not playerState, so enemies find the curses too. Whoever
// isn't an Enemy counts as the player's side, allies included. The filter works on a copy and
// leaves the run's own list whole.
std::vector<Shared<BattleModifier>> Character::Curses() const {
    auto* run = GameManager::Instance() ? Game().RealCurrentPlayerState() : nullptr;
    if (!run) return {};
    auto curses = run->BattleModifiers();
    bool isEnemy = dynamic_cast<const Enemy*>(this) != nullptr;
    std::erase_if(curses, [&](auto& curse) { return !(isEnemy ? curse->AffectsEnemy() : curse->AffectsPlayer()); });
    return curses;
}

// One marker stands for all curses: three of them still add a single power-up. If the definition
// isn't found, that is logged and the battle goes on without it.
void Character::AddTowerModsPowerUp() {
    if (Curses().empty()) return;
    auto marker = Definitions::Find<BattlePowerUp>("Perks/PowerUps/TowerModsPowerUp");
    marker ? AddBattlePowerUp(*marker) : Log::Error("no power-up Perks/PowerUps/TowerModsPowerUp");
}

// Needs a playerState. Without a skill for this level it returns early and leaves Skill as it was.
// The skill is copied, so the meter and the binding belong to this combatant and not to the shared
// definition. The meter is prepared before the bar gets the skill.
void Character::SetupSkill(int level, bool ownHero) {
    auto definition = playerState->currentClassData();
    auto skill = definition ? definition->GetCurrentSkill(level) : nullptr;
    if (!skill) return;
    Skill = Copy(*skill);
    Skill->PrepareMeter(*playerState);
    if (UIView && UIView->skillContainer) {
        auto& bar = ownHero ? skill->battleSkillUI : skill->battleSkillNPCUI;
        auto* created = bar ? bar.TryInstantiate(UIView->skillContainer.Get()) : nullptr;
        battleSkillUI = created ? created->Get<BattleSkillUI>() : nullptr;
        if (battleSkillUI) battleSkillUI->Setup(*this, Skill, playerState->skillProgress);
    }
    Skill->Bind(*this);
}

void Character::UpdateItemStats() {
    for (auto* item : Items()) item->UpdateView();
}

// Those without a class get a brain as well, the one for PlayerClass::NONE, so autoBattleBrain can
// be used without asking for the class. Its end of turn goes straight to EndTurn and doesn't pass
// the CanEndTurn test of EndTurnCallback.
void Character::SetupBattleBrain() {
    auto definition = playerState ? playerState->currentClassData() : nullptr;
    autoBattleBrain = IAITurnBaseBrain::Create(definition ? definition->Class : PlayerClass::NONE);
    autoBattleBrain->Setup(*this);
    autoBattleBrain->OnEndTurn.Add(this, &Character::EndTurn);
}

void Character::BattleStart() {
    // The same target once more: whoever subscribed to OnChangeTarget after Setup had chosen it
    // hears of it now.
    SetTarget(Target);
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBattleStart(*this); });
    // A plain loop, unlike EachPowerUp: OnIconCreation must not add power-ups, as growing the list
    // would invalidate the iteration.
    for (auto* powerUp : battleIconsPowerups) powerUp->OnIconCreation(*this);
    for (auto* item : inventory->ItemsByRow()) {
        // Copied, so a passive may change the item's own list from within its hook.
        auto passives = item->itemInfo->currentStats.Passives;
        for (auto& passive : passives) passive->OnBattleStart();
    }
}

void Character::AfterBattleStart() {
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.AfterBattleStart(*this); });
}

// ---- Targets and allies

void Character::SetTarget(Character* newTarget) {
    // The rules see the new target at once; only the event can be delayed, while an item is in
    // use.
    Target = newTarget;
    if (!IsAttacking() || !targetDidntChangedBeforeAction) return OnChangeTarget.Raise(Target);
    // The slime turns once it has finished what it does.
    (currentItemActionLeft > 0 ? OnFinishUseAction : OnFinishUseAnimation)
        .Add(this, &Character::ChangeTargetAfterAnimation);
}

// Which of the two events it waited for isn't recorded, so it leaves both. It passes on Target as
// it is by now: after a change to B and then to C, listeners hear of C.
void Character::ChangeTargetAfterAnimation() {
    OnFinishUseAction.Remove(this, &Character::ChangeTargetAfterAnimation);
    OnFinishUseAnimation.Remove(this, &Character::ChangeTargetAfterAnimation);
    OnChangeTarget.Raise(Target);
}

// Average item points plus up to 10 for lost health. Items of 4 and 8 points at 25 of 100 health
// give 6 + 7.5 = 13.5. The divisor is at least 1, so an empty grid counts as 0 points.
float Character::TargetWeight(const Character& opponent) const {
    auto items = opponent.Items();
    float points = 0;
    for (auto* item : items) points += item->itemInfo->Points;
    auto& stats = *opponent.currentStats;
    return points / float(std::max(items.size(), size_t(1))) + (1 - stats.CurrentHP / stats.MaxHP()) * 10;
}

void Character::GetTargetByLogic() {
    auto first = std::find_if(targets.begin(), targets.end(), [](auto* target) { return target->IsAlive(); });
    if (first == targets.end()) return;
    // A lone target needs no draw and so takes no number from the run's random stream. An extra
    // draw here would shift whatever is drawn from that stream later.
    if (targets.size() == 1) {
        if (*first != Target) SetTarget(*first);
        return;
    }
    std::vector<float> weights;
    // Overrides of TargetWeight may go below 0, which the roulette mustn't get.
    for (auto* target : targets) weights.push_back(std::max(TargetWeight(*target), 0.f));
    int chosen = GetRandomRouletteWheelSelection(weights, &SeedManager::RunStream());
    SetTarget(targets[size_t(chosen)]);
}

void Character::AddAlly(Character* ally) {
    // Adding an ally twice would also subscribe to its death twice. The bond is one-sided: the
    // ally's own list isn't touched.
    if (std::find(Allies.begin(), Allies.end(), ally) != Allies.end()) return;
    Allies.push_back(ally);
    ally->OnDie.Add(this, &Character::OnAllyDied);
}

void Character::OnAllyDied(Character* ally) {
    ally->OnDie.Remove(this, &Character::OnAllyDied);
    std::erase(Allies, ally);
}

Character* Character::SpawnAlly(const std::string&, const std::string&, Shared<ClassScriptable>,
                                std::shared_ptr<CharacterStats>, std::shared_ptr<ItemData>, bool) {
    return nullptr;
}

// The newcomer can be chosen from now on, but Target stays what it was.
void Character::OnTargetSpawned(Character* newEnemy, bool) {
    targets.push_back(newEnemy);
    newEnemy->OnDie.Add(this, &Character::OnAnyTargetDie);
}

// Only the list is changed. Target may still point to the dead one until SetTarget is called.
void Character::OnAnyTargetDie(Character* target) {
    target->OnDie.Remove(this, &Character::OnAnyTargetDie);
    std::erase(targets, target);
}

// ---- Turns

void Character::StartTurn() {
    isCurrentTurn = true;
    // The order is fixed: power-ups prepare, the skill and the power-ups start, statuses take
    // effect, and two more rounds of power-ups can respond to what the statuses did.
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnPreStartTurn(*this); });
    hand->SetVisible(true);
    if (playerState && Skill) Skill->OnStartTurn();
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnStartTurn(*this); });
    EachStatusBackwards([&](StatusEffect& status) { status.OnStartTurn(*this); });
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnStartTurnPostEffects(*this); });
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnPostStartTurn(*this); });
    UpdateItemStats();
    // Comes after the statuses have acted and before listeners hear of the turn, so these don't
    // meet effects that are already over.
    UpdateStatus();
    OnStartTurn.Raise();
}

void Character::EndTurn() {
    LiveScene::Tell(OnPlayerEndTurnEvent{.playerID = EventID()});
    StopTask(AutoBattleRoutine);
    // Cleared before the hooks run, so that a WaitToEndTurn still pending finds the turn over and
    // doesn't end it again.
    isCurrentTurn = false;
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnEndTurn(*this); });
    EachStatus([&](StatusEffect& status) { status.OnEndTurn(*this); });
    for (auto* item : Items()) {
        item->ResetTurnUses();
    }
    UpdateItemStats();
    // Has to be cleared before the event, in which the next turn already begins.
    currentAction = nullptr;
    OnEndTurn.Raise(); // the next combatant begins its turn in here
    UpdateStatus();
}

void Character::EndTurnCallback() {
    if (CanEndTurn()) return EndTurn();
    if (UIView) UIView->HideUI(true);
    // Asking repeatedly replaces the waiting task, so no more than one is pending.
    StopTask(endTurnRequest);
    endTurnRequest = StartTask(WaitToEndTurn());
}

Task<> Character::WaitToEndTurn() {
    co_await Until([this] { return CanEndTurn(); });
    // The turn may have ended in another way during the wait.
    if (isCurrentTurn) EndTurn();
}

// The pause after the brain's routine fills up to half a second since the last play: 0.2 seconds
// after it, 0.3 remain; after 0.9 seconds there is no wait.
Task<> Character::AutomaticRunActions() {
    auto undisturbed = [this] { return !BattleManager::IsHeldUp() && CanEndTurn(); };
    co_await Seconds(1.3f);
    co_await Until([] { return !BattleManager::IsHeldUp() && !BattleManager::IsUndecided(); });
    co_await autoBattleBrain->TurnRoutine();
    // A pause after the last energy; most of it passes while that one does its work.
    co_await Seconds(std::max(0.5f - float(Clock::time - autoBattleBrain->lastPlayed), 0.f));
    co_await Until(undisturbed);
    co_await Seconds(0.1f);
    EndTurn();
}

// Routines stop first, so no item acts on a finished fight. Only winners get OnBattleEnd. The
// shield is set to 0 directly, because RemoveShield would spare it with the armored perk.
void Character::EndFight(bool win) {
    LeaveFight();
    if (win) {
        if (View) View->Celebrate();
        EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBattleEnd(*this); });
    } else if (View) {
        View->Die();
    }
    currentStats->CurrentShield = 0;
    OnFightEnded.Raise(this);
}

void Character::SuspendFight() {
    LeaveFight();
    if (View && IsAlive()) View->PlayAnimation(DeravAnimations::idle, 0, true);
    currentStats->CurrentShield = 0;
    OnFightEnded.Raise(this);
}

// Listeners of OnFightEnded are called before the old hand is discarded and the new one drawn.
void Character::BreakOffTurn() {
    SuspendFight();
    if (View) View->DespawnCurrentItem();
    hand->DiscardHand();
    hand->DrawAction(currentStats->EnergyDraw());
}

void Character::LeaveFight() {
    isCurrentTurn = false;
    ForceStopStealingEnergy();
    Tasks::StopAllOf(this);
    if (autoBattleBrain) autoBattleBrain->UnbindRoutineEvents();

    // With the queue empty and no item in use, IsAttacking is false again and the next fight
    // doesn't start with leftovers.
    UsedItems.clear();
    currentItemUsed = nullptr;
    for (auto* item : Items()) {
        item->ForceStopEnergies();
        item->persistanData().inQueueCount = 0; // what wasn't performed wasn't used up
        item->itemInfo->currentTurnUses = 0;
    }
    // After the counters are reset, so the items show the new values.
    UpdateItemStats();
}

void Character::Draw(EnergyType energy, bool doubleEnergy) {
    hand->SetVisible(true);
    hand->DrawExtra(energy, doubleEnergy);
}
