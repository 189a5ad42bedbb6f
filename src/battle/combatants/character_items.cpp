// How a combatant plays its items: fired ones queue up, and are played one after the other.
#include "battle/combatants/character.h"

#include "app/audio_system.h"
#include "battle/combatants/turn_brains.h"
#include "battle/flow/battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_definition.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/object.h"
#include "items/inventory.h"
#include "items/item_action_effects.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/bonus_action.h"
#include "perks/statuses/status_effect.h"

// Items() is read at the moment of the call, and UnbindCurrentInventoryItems does the same. Unbind
// therefore has to run before the set of items changes, and bind again after it; an item that has
// left in between would keep its subscription.
void Character::BindCurrentInventoryItems() {
    for (auto* item : Items()) item->OnEnergyCharge.Add(this, &Character::OnEnergyUsed);
}
void Character::UnbindCurrentInventoryItems() {
    for (auto* item : Items()) item->OnEnergyCharge.Remove(this, &Character::OnEnergyUsed);
}

// Power-ups react first, then UpdateStatus clears ended effects and notices a death, so the
// listeners of OnUseEnergy already find the settled state.
void Character::OnEnergyUsed(Item* item, EnergyType energy, float efficiency) {
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnEnergyUse(*this, *item); });
    UpdateStatus();
    OnUseEnergy.Raise();
    LiveScene::Tell(
        OnPlayerChargeItem{.playerID = EventID(), .item = item, .usedEnergy = energy, .efficiency = efficiency});
}

void Character::OnItemUsed(Item* item) {
    OnItemUsedEvent.Raise(item);
    LiveScene::Tell(OnPlayerUseItemEvent{.playerID = EventID(), .item = item, .itemInfo = item->itemInfo.get()});
}

// Queues the item and starts the checker only if nothing else will. With three items fired while
// the combatant is idle and held by a lock, the first makes the size 1 and starts it, and the
// others find 2 and 3 and merely wait. During an attack no start is needed, since AttackRoutine
// restarts the checker when it ends.
void Character::UseItemCallback(Item* item) {
    UsedItems.push_back(item);
    item->CurrentActivations++;
    item->queuedAt = Clock::time;
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnItemEnqueued(*item, *this); });
    EachStatus([&](StatusEffect& status) { status.OnItemEnqueued(*this, *item); });
    UpdateItemStats();
    OnItemEnqueued.Raise(item);
    if (UsedItems.size() == 1 && !IsAttacking()) RestartItemChecker();
}

// Each holder keeps its own lock, and the queue moves on when none is left. Unlocking erases all
// entries of a holder, so one call undoes several locks of the same one. An item already being
// played is not interrupted, as the lock is read only between items.
void Character::LockItemUses(const void* holder) { lockItemUses.push_back(holder); }
void Character::UnlockItemUses(const void* holder) { std::erase(lockItemUses, holder); }

// Stopping the old routine first leaves at most one checker at work on the queue. The attack is a
// task of its own, so AttackRoutine can call this without cutting itself off.
void Character::RestartItemChecker() {
    StopTask(ItemUseRoutine);
    ItemUseRoutine = StartTask(ItemCheckerRoutine());
}

Task<> Character::ItemCheckerRoutine() {
    // The exchange clears the flag while reading it, so the second of waiting follows one return
    // animation and is not repeated for the next item.
    if (std::exchange(returnsToPlace, false)) co_await Seconds(1);
    // Forgetting the previous item makes the next one spawn its view again, even under the same
    // name, because nothing is in hand any more.
    if (UsedItems.empty()) {
        previousItemUsed = nullptr;
        StopUsingItem();
        co_return;
    }
    co_await Until([this] { return lockItemUses.empty() && !BattleManager::IsUndecided(); });
    // Closes the item before this one, raising OnFinishUseAnimation for it before UseItem
    // overwrites currentItemUsed.
    if (IsAttacking()) StopUsingItem();
    UseItem();
}

void Character::StopUsingItem() {
    currentItemUsed = nullptr;
    OnFinishUseAnimation.Raise();
}

// Needs a queue that is not empty. The item leaves the queue before it is played, so IsPlayedNext
// and the check for the last blow see only what comes after it.
void Character::UseItem() {
    currentItemUsed = UsedItems.front();
    UsedItems.pop_front();

    auto& item = *currentItemUsed;
    item.ItemInvoked();
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnItemUse(item, *this); });
    AudioSystem::TriggerEvent("OnItemActivation");
    StartTask(AttackRoutine());
}

bool Character::IsPlayedNext(const std::string& itemName) const {
    return !UsedItems.empty() && UsedItems.front() && UsedItems.front()->itemInfo->Name == itemName;
}

// Takes the item in hand, plays its actions one by one, puts it away and restarts the checker,
// which picks the next item. Every wait may let others change Target, View or the queue, so these
// are read afresh after it.
Task<> Character::AttackRoutine() {
    auto itemInfo = currentItemUsed->itemInfo;
    if (itemInfo->model) {
        UpdateStatus();
        // Matches goesOn below: if the next item has the same name, the view is neither despawned
        // at the end of one attack nor spawned at the start of the other.
        bool sameAsBefore = previousItemUsed && previousItemUsed->itemInfo->Name == itemInfo->Name;
        if (View && !sameAsBefore) {
            View->SpawnItem(*currentItemUsed);
            // It is raised before it strikes. Who has filled several waits for the first; the others stood ready.
            constexpr float raised = 0.8f, seen = 0.25f;
            // An item queued 0.1 seconds ago waits for the remaining 0.7. One queued 2 seconds ago
            // would get -1.2 and so waits the minimum of 0.25.
            co_await Seconds(std::max(raised - float(Clock::time - currentItemUsed->queuedAt), seen));
        }
    }
    currentItemUsed->OnItemTriggered();

    auto& actions = itemInfo->currentStats.actions;
    // Lowered before each action is played: with three actions it reads 2, 1 and 0 while they run,
    // so 0 marks the last one.
    currentItemActionLeft = int(actions.size());
    float rest = 0; // of the motion
    bool swingsOut = false;
    for (auto& next : actions) {
        if (!IsAlive()) break;
        co_await Until([] { return !BattleManager::IsUndecided(); });
        currentItemActionLeft--;
        // Shared, because the effect task may outlast this round of the loop and currentAction is
        // still read after it. The clone keeps the item's definition unchanged.
        auto action = std::make_shared<ItemAction>(next.GetClone());
        currentAction = action;
        rest = View ? View->PlayAnimation(*action, action->DeravActionTriggerTime) : 0;
        if (View && action->actionEffect) StartTask(TriggerItemEffect(action));
        co_await BeforeAction(*action);

        targetDidntChangedBeforeAction = Target != cachedTargetForAnim;
        cachedTargetForAnim = Target;
        UseItemAction(currentItemUsed.Get(), *action);

        // Nobody waits for the last blow to swing out, unless something else is to be taken in hand.
        rest = std::max(rest - action->DeravActionTriggerTime, 0.f);
        // A motion of 1.2 seconds that strikes at 0.5 leaves a rest of 0.7. If this is the last
        // action and the queue is empty, that rest is not waited for here but handed to
        // DespawnCurrentItem, and no idle animation cuts it off.
        swingsOut = currentItemActionLeft == 0 && UsedItems.empty() && rest > 0;
        co_await Seconds(action->DelayAnimationEnd + (action->WaitAnimationEnd && !swingsOut ? rest : 0));
        // Chooses anew as soon as the target has fallen, so the item's remaining actions go to
        // somebody else.
        if (Target && !Target->IsAlive()) GetTargetByLogic();
        OnFinishUseAction.Raise();
    }

    returnsToPlace = currentAction && currentAction->ReturnAnimation;
    bool goesOn = IsPlayedNext(itemInfo->Name);
    if (View && returnsToPlace) View->PlayAnimation(DeravAnimations::meleeToIdle, 0, false);
    else if (View && !goesOn && !swingsOut) View->PlayAnimation(DeravAnimations::idle, 0, false);
    if (View && itemInfo->model && !goesOn) View->DespawnCurrentItem(swingsOut ? rest : 0);
    // Has to be set before the restart, since the next attack compares its item with this one.
    previousItemUsed = currentItemUsed;
    RestartItemChecker();
}

Task<> Character::BeforeAction(ItemAction& action) { co_await Seconds(action.DeravActionTriggerTime); }

// Runs beside the attack and counts from the start of the motion, so the effect may appear before
// or after the strike. The pointer is taken by value to keep the action alive during the wait, and
// View is checked after it.
Task<> Character::TriggerItemEffect(std::shared_ptr<const ItemAction> action) {
    co_await Seconds(action->ActionEffectTriggerTime);
    if (View) View->ShowEffect(action->actionEffect);
}

// Works on a clone and names the user first, so the modifiers can read it. ExtraDamage is added
// last, so power-ups and statuses modify the action before that part is in it.
ItemAction Character::Prepared(const ItemAction& written) {
    auto action = written.GetClone();
    action.user = this;
    for (auto& powerUp : itemsPowerUps) powerUp->ModificateItemAction(action);
    for (auto& status : currentStats->statusEffects) status->ModificateItemAction(action);
    action.DamageStat.CurrentValue += action.ExtraDamage(this, currentStats.get());
    return action;
}

// Runs on the one who acts, while ApplyAction runs on each one reached. Custom effects and
// power-ups get their turn before and after, all on the same prepared action.
void Character::UseItemAction(Item* itemUsed, const ItemAction& written) {
    auto action = Prepared(written);
    for (size_t i = 0; i < action.CustomEffects.size(); i++)
        action.CustomEffects[i]->BeforeAction(*this, itemUsed, action);
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnBeforeActionUse(action, *this); });

    // Whoever leaves a list while the action goes round was reached already, or no longer is.
    auto reachAll = [](const std::vector<Character*>& list, auto reach) {
        // With A, B and C in the list the order is C, B, A. If reaching C removes B from the list,
        // B is skipped and A is still reached; walking the list itself would lose its place.
        auto all = list;
        for (size_t i = all.size(); i-- > 0;)
            if (std::find(list.begin(), list.end(), all[i]) != list.end()) reach(*all[i]);
    };
    if (action.self) {
        ApplyAction(itemUsed, action);
        if (action.aoe) reachAll(Allies, [&](Character& ally) { ally.ApplyAction(itemUsed, action); });
    } else {
        auto hit = [&](Character& target) {
            // Statuses of a target may alter the action in ApplyAction. Each target of an area
            // attack gets its own clone, so what one changes doesn't carry over to the next.
            auto copy = action.GetClone();
            target.ApplyAction(itemUsed, copy);
        };
        if (action.aoe) reachAll(targets, hit);
        else if (Target) Target->ApplyAction(itemUsed, action);
        EachStatus([&](StatusEffect& status) { status.OnApplyActionToTarget(*this, action); });
    }

    for (size_t i = action.CustomEffects.size(); i-- > 0;)
        action.CustomEffects[i]->AfterAction(*this, itemUsed, action);
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.AfterAction(action, *this); });
    UpdateStatus(itemUsed);
}

// Here this is the receiver and action.user the one who acts. Effects and statuses change the
// action before any amount is read, and shield comes before damage, so a shield from the same
// action is already up when the blow lands.
void Character::ApplyAction(Item* itemUsed, ItemAction& action) {
    auto* user = action.user;
    // Going backwards, an effect that removes itself shifts only those already run. The inner
    // check covers one that removes several.
    for (size_t i = action.CustomEffects.size(); i-- > 0;)
        if (i < action.CustomEffects.size()) action.CustomEffects[i]->Execute(*this, itemUsed, action);
    EachStatusBackwards([&](StatusEffect& status) { status.BeforeAction(*this, itemUsed, action); });
    if (action.ShieldAmount() > 0) Shield(action);
    if (action.Heal() > 0) {
        Heal(action);
        OnHeal.Raise();
    }
    if (action.Damage() > 0) {
        if (action.element != Element::normal) ShowStrike(*this, action.element);
        TakeDamage(action, false, true, true);
        OnAttack.Raise();
    }
    if (!action.debuffs.empty()) {
        OnApplyDebuff.Raise(action.debuffs);
        ApplyStatusEffect(action.debuffs, user);
    }
    if (!action.buffs.empty()) {
        OnApplyBuff.Raise(action.buffs);
        // A self action gives its buffs to whoever receives it. Otherwise the receiver is the
        // target, so they go to the user instead, and with aoe to the user's allies too.
        if (action.self) {
            ApplyStatusEffect(action.buffs, user);
        } else {
            if (action.aoe)
                for (auto* ally : std::vector(user->Allies)) ally->ApplyStatusEffect(action.buffs, user);
            user->ApplyStatusEffect(action.buffs, user);
        }
    }
    UpdateStatus(itemUsed);
}
