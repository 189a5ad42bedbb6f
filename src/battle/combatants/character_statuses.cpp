// Status effects on a combatant, and the theft of energies.
#include "battle/combatants/character.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/deck.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_definition.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/seed_manager.h"
#include "engine/draw/camera.h"
#include "items/inventory.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/statuses/poison_status.h"

// Here this is the one who gets the effects and from the one who causes them; from is dereferenced
// at once and must not be null. Each effect either strengthens one already held or is added as a
// clone.
void Character::ApplyStatusEffect(const StatusEffects& statuses, Character* from) {
    auto& held = currentStats->statusEffects;
    // Walks a copy of the list, so hooks that change the list handed in cannot disturb the loop.
    for (auto& status : StatusEffects(statuses)) {
        if (!status->CanBeApplied(*this)) continue;
        from->EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnApplyingStatusEffects(*from, *this, *status); });

        // An effect with Duration 0 has ended and only waits for UpdateStatus to erase it. The new
        // one is then added beside it rather than stacked on it.
        auto same = std::find_if(held.begin(), held.end(), [&](auto& each) {
            return each->CanStackWith(*status) && each->StatusType() == status->StatusType() && each->Duration > 0;
        });
        if (same != held.end()) {
            // Holds the old pointer by value: IncreaseStatus may change the list and leave the
            // iterator stale, and std::replace takes the old value by reference, which would
            // change under it if it lay in the list.
            auto live = *same;
            auto increased = live->IncreaseStatus(status->Clone(), from);
            increased->ApplyInventory(*inventory, *from);
            std::replace(held.begin(), held.end(), live, increased);
            continue;
        }
        auto added = status->Clone()->Init(*status);
        // Added before Apply, so the effect already counts as held while it takes hold. Additions
        // go to the back, which KeepOnlyNewestDebuffFamily relies on to find the newest.
        held.push_back(added);
        added->ApplyInventory(*inventory, *from);
        added->Apply(*this, *from);
    }
    // Comes before UpdateStatus, which erases the debuffs that this sets to Duration 0.
    if (currentStats->HasResilientPerk()) KeepOnlyNewestDebuffFamily();
    EachPowerUp([&](BattlePowerUp& powerUp) { powerUp.OnStatusEffectsApplied(*this); });
    UpdateStatus();
}

void Character::DropFromItems(StatusType type) {
    for (auto* item : Items()) item->RemoveStatusEffect(type);
    UpdateItemStats();
}

// Ends every debuff that shares no family with the newest. If the newest has family X, one with X
// and Y stays and one with only Y ends. Fatigue neither ends nor counts as the newest. Only
// Duration is set here; the caller's UpdateStatus does the erasing.
void Character::KeepOnlyNewestDebuffFamily() {
    StatusEffects debuffs;
    for (auto& status : currentStats->statusEffects)
        if (status->isDebuff && status->StatusType() != StatusType::Fatigue) debuffs.push_back(status);
    if (debuffs.empty()) return;
    auto newest = debuffs.back()->ResilientStatusFamily();
    debuffs.pop_back();
    for (auto& debuff : debuffs) {
        auto family = debuff->ResilientStatusFamily();
        if (std::find_first_of(family.begin(), family.end(), newest.begin(), newest.end()) != family.end()) continue;
        debuff->Duration = 0;
        DropFromItems(debuff->StatusType());
    }
}

// Settles the combatant after a change: ends effects at Duration 0, passes the rest to the items
// and then checks for death. A negative Duration does not count as ended. Ended effects are
// gathered in a list of their own first, since OnEffectEnded may change the held one.
void Character::UpdateStatus(Item* itemUsed) {
    auto& held = currentStats->statusEffects;
    auto hasEnded = [](auto& status) { return status->Duration == 0; };
    if (std::any_of(held.begin(), held.end(), hasEnded)) {
        StatusEffects ended;
        std::copy_if(held.begin(), held.end(), std::back_inserter(ended), hasEnded);
        for (auto& status : ended) status->OnEffectEnded();
        std::erase_if(held, hasEnded);
    }
    if (inventory)
        for (auto& [slot, item] : inventory->currentItems) item->UpdateStatus(held);

    // Life is checked twice because the skill may save its owner in OnBeforeDie. Without an item
    // the death goes through, but OnKilledByItem is not raised.
    if (IsAlive()) return;
    if (playerState && Skill) Skill->OnBeforeDie(*this);
    if (IsAlive()) return;
    Kill();
    if (itemUsed) OnKilledByItem.Raise(this, itemUsed);
}

// Erases by itself and does not call UpdateStatus, so items are not told and death is not checked
// until somebody does.
void Character::RemoveAllStatusEffects() {
    auto& held = currentStats->statusEffects;
    for (auto& status : StatusEffects(held)) {
        if (!status->Dispellable) continue;
        status->Duration = 0;
        status->OnEffectEnded();
    }
    std::erase_if(held, [](auto& status) { return status->Dispellable && status->Duration == 0; });
}

void Character::RemoveRandomDebuff() { RemoveRandomStatus(true); }
void Character::RemoveRandomBuff() { RemoveRandomStatus(false); }

void Character::RemoveRandomStatus(bool debuff) {
    StatusEffects candidates;
    for (auto& status : currentStats->statusEffects)
        if (status->isDebuff == debuff && status->CanBeWashedOff()) candidates.push_back(status);
    // Leaves before drawing a number, so a call that finds nothing does not advance the run's
    // random stream.
    if (candidates.empty()) return;
    auto chosen = GetRandom(SeedManager::RunStream(), candidates);
    chosen->Duration = 0;
    auto* poison = dynamic_cast<PoisonStatus*>(chosen.get());
    if (poison && debuff && IsPlayer) QuestEvents::Instance()->OnPoisonStackNullified.Raise(poison->poison);
    DropFromItems(chosen->StatusType());
    UpdateStatus();
}

// ---- Theft

void Character::StealEnergy(Hand* victim) {
    // One theft at a time: a running one is settled at once, and its thief gets the energy without
    // waiting for the flight.
    FinishTheft();
    energyStealingRoutine = StartTask(StealEnergyRoutine(hand.Get(), victim));
}

// Takes the energy out of the victim's hand at once and keeps it in stealingEnergy while it flies.
// Without a tray or an inventory button there is no flight and the theft is settled immediately.
Task<> Character::StealEnergyRoutine(Hand* thief, Hand* victim) {
    stealingEnergy = victim->GetRandomEnergy();
    if (!stealingEnergy) co_return;
    stealingHand = victim;
    std::erase(victim->energies, stealingEnergy);
    stealingEnergy->AutoplayView(autoAttack && isCurrentTurn);
    victim->SetVisible(true);

    auto* enemies = BattleManager::Instance()->enemyBattleManager.Get();
    if (thief->handParent && enemies->InventoryButton) {
        auto& token = stealingEnergy->GetTransform();
        bool isFoes = dynamic_cast<Enemy*>(victim->host), seen = isFoes && enemies->playerOpensEnemyInventory;
        if (!seen) token.GetObject().SetParent(&thief->deck->GetObject()); // in front of the thief's tray
        auto* figure = victim->host->View.Get();
        if (!isFoes && figure) {
            vec3 middle = figure->GetTransform().ToWorld(vec3(0, figure->Height() / 2, 0));
            token.SetPosition(vec3(Camera::Main()->ToScreen(middle), 0));
        }
        // A foe's energy starts at the inventory button while its inventory is closed, and at its
        // own place while it is open. One taken from anybody else starts at the middle of the
        // figure, if there is one.
        bool fromBag = isFoes && !seen;
        auto& origin = fromBag ? enemies->InventoryButton->GetTransform() : token;
        co_await stealingEnergy->MoveEnergyToTarget(origin, thief->handParent->GetTransform(), fromBag ? -1 : 1);
    }
    // Stops this very routine through ForceStopStealingEnergy, so it has to remain the last step.
    FinishTheft();
}

// The type is read first because the next call clears stealingEnergy. The stolen card goes to the
// discard of the victim's deck, and the thief draws an extra energy of that type. Without a
// pending theft nothing happens.
void Character::FinishTheft() {
    if (!stealingEnergy) return;
    auto type = stealingEnergy->energyData->EnergyType;
    ForceStopStealingEnergy();
    hand->DrawExtra(type, false);
}

// Called alone, it ends the theft without giving the thief anything. The exchange empties
// stealingEnergy first, so a second call discards nothing.
void Character::ForceStopStealingEnergy() {
    if (auto* energy = std::exchange(stealingEnergy, nullptr)) stealingHand->deck->DiscardCard(energy);
    stealingHand = nullptr;
    StopTask(energyStealingRoutine);
}
