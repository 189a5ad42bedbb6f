// Power-ups that bring more energies, or let cards be used again.
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/hand.h"
#include "core/seed_manager.h"
#include "engine/numbers.h"
#include "items/inventory.h"
#include "items/item_action.h"
#include "items/item_data.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/powerups/target_watcher.h"

namespace {

// After a turn in which the foe in focus has lost nothing.
class CunningPowerUp : public TargetWatcher {
public:
    int totalCardsToDraw = 0;
    std::vector<EnergyType> energiesToDraw; // by chance

    // The flag covers the time from one start of turn to the next, so it must be read before it is
    // cleared. Harm to the foe from any source in between counts, since OnTargetHurt looks neither
    // at who did it nor at how much.
    void OnStartTurn(Character& character) override {
        if (!didDamageEnemy) {
            // Each card gets its own roll, so the same energy can come more than once.
            for (int i = 0; i < totalCardsToDraw; i++)
                character.Draw(GetRandom(SeedManager::RunStream(), energiesToDraw), false);
            Activate(0.6f);
        }
        didDamageEnemy = false;
    }

    REFLECT_TYPE(CunningPowerUp, TargetWatcher, totalCardsToDraw, energiesToDraw)

protected:
    std::vector<Character*> Watched(Character& holder) const override {
        // Having no target is allowed and gives an empty list.
        return holder.Target ? std::vector{holder.Target} : std::vector<Character*>();
    }
    void OnTargetHurt(float) override { didDamageEnemy = true; }

private:
    bool didDamageEnemy = true; // the first turn brings nothing
};

class DrawEnergyOnItemEnqueuePowerUp : public BattlePowerUp {
public:
    int TotalItemsNeedToDraw = 1;
    std::vector<EnergyType> EnergiesToDraw;

    // Counts down to the next draw: with 3 items needed it shows 3, 2, 1 and then 3 again.
    std::string IconCount() const override { return NumberText(TotalItemsNeedToDraw - totalItemUsed); }
    void OnBattleStart(Character&) override { totalItemUsed = 0; }
    void OnItemEnqueued(Item&, Character& character) override {
        // Counts when an item is enqueued, not when it takes effect. The count carries over from
        // turn to turn and starts anew only after a draw or with a new battle.
        if (++totalItemUsed >= TotalItemsNeedToDraw) {
            totalItemUsed = 0;
            for (auto energy : EnergiesToDraw) character.Draw(energy, false);
            Activate();
        }
    }

    REFLECT_TYPE(DrawEnergyOnItemEnqueuePowerUp, BattlePowerUp, TotalItemsNeedToDraw, EnergiesToDraw)

private:
    int totalItemUsed = 0;
};

class DrawEnergyOnItemExhaustedPowerUp : public BattlePowerUp {
public:
    int energiesToDraw = 0;

    void OnItemEnqueued(Item& item, Character& character) override {
        // Whether the item is exhausted is asked at the moment it is enqueued; others pass without
        // sound or icon.
        if (!item.Exhausted()) return;
        character.hand->DrawAction(energiesToDraw);
        AudioSystem::TriggerEvent("OnCardAppear");
        Activate();
    }

    REFLECT_TYPE(DrawEnergyOnItemExhaustedPowerUp, BattlePowerUp, energiesToDraw)
};

class DrawEnergyOnLoseHPPowerUp : public BattlePowerUp {
public:
    int DrawCount = 0;
    int hpCooldown = 1; // health for each draw

    std::string IconCount() const override { return NumberText(currentHP); }
    void OnBattleStart(Character&) override { currentHP = float(hpCooldown); }
    void OnTakeDamage(float damage, Character& character) override {
        // Damage arrives as a negative number, so adding it lowers what is still to lose. One big
        // hit can pay several times: with hpCooldown 10 and a full count, -25 leads to -15, a
        // draw, -5, a second draw, and stops at 5. The remainder is kept for the next hit.
        // hpCooldown must be above zero, or the loop would never get out of the negative.
        for (currentHP += damage; currentHP <= 0; currentHP += float(hpCooldown)) {
            character.hand->DrawAction(DrawCount);
            Activate();
        }
    }

    REFLECT_TYPE(DrawEnergyOnLoseHPPowerUp, BattlePowerUp, DrawCount, hpCooldown)

private:
    float currentHP = 0; // still to lose
};

class FastPowerup : public BattlePowerUp {
public:
    int totalEnergiesToDraw = 0;

    // The only draw is this one, before any turn has ended; from the first end of turn on the icon
    // has nothing left to tell.
    void OnBattleStart(Character& character) override { character.hand->DrawAction(totalEnergiesToDraw); }
    void OnEndTurn(Character&) override { RemoveIcon(); }

    REFLECT_TYPE(FastPowerup, BattlePowerUp, totalEnergiesToDraw)
};

// With a free cell in the bag there is a white energy each turn.
class LightFootPowerUp : public BattlePowerUp {
public:
    void OnStartTurn(Character& character) override {
        auto& bag = *character.inventory;
        float covered = 0;
        // Each item counts as its full rectangle of size.x by size.y, whatever its place in the
        // bag.
        for (auto* item : bag.Items()) covered += item->itemInfo->size.x * item->itemInfo->size.y;
        // A 2x2 and a 1x3 item cover 7 cells: in a bag of 4 by 3 that is below 12, and the energy
        // comes. At exactly 12 it doesn't.
        if (covered >= float(bag.MaxX() * bag.MaxY())) return;
        character.Draw(EnergyType::WhiteEnergy, false);
        Activate();
    }

    REFLECT_TYPE(LightFootPowerUp, BattlePowerUp)
};

// Energies that were not used come back in the next turn.
class PowerReservePowerup : public BattlePowerUp {
public:
    int maxEnergies = 4;

    void OnBattleStart(Character&) override { totalEnergiesStored = 0; }
    void OnEndTurn(Character& character) override {
        // Replaces the store instead of adding to it, so reserves never pile up over several
        // turns. With a maximum of 4, six discarded give 4 and two give 2. The hand's count must
        // still be that of the ending turn when this runs.
        totalEnergiesStored = std::min(character.hand->DiscardedHandsThisTurn, maxEnergies);
    }
    void OnStartTurn(Character& character) override {
        if (totalEnergiesStored == 0) return;
        // The exchange empties the store before the draw begins, so the same reserve can't be paid
        // out twice.
        character.hand->DrawAction(std::exchange(totalEnergiesStored, 0));
        Activate(0.7f);
    }

    REFLECT_TYPE(PowerReservePowerup, BattlePowerUp, maxEnergies)

private:
    int totalEnergiesStored = 0;
};

class StealEnergyOnEnergyUsePowerUp : public BattlePowerUp {
public:
    int energyCostToSteal = 1; // slots of the cards used; what goes beyond is lost

    std::string IconCount() const override { return NumberText(energyCosts); }
    void OnItemUse(Item& item, Character& character) override {
        // Counts the energies in the item's current cost, not the items: with energyCostToSteal 3,
        // two items of cost 2 reach 4 and bring one steal, not more. An item without cost adds
        // nothing.
        energyCosts += int(item.currentCost.size());
        if (energyCosts >= energyCostToSteal) {
            energyCosts = 0;
            // Without a target nothing is stolen, yet the count has been spent and the icon still
            // reacts.
            if (character.Target) character.StealEnergy(character.Target->hand.Get());
            Activate();
        }
    }

    REFLECT_TYPE(StealEnergyOnEnergyUsePowerUp, BattlePowerUp, energyCostToSteal)

protected:
    TextArguments DescriptionArguments() const override { return {energyCostToSteal}; }

private:
    int energyCosts = 0;
};

// The first cards of each turn cost no use.
class ItemMasterPowerUp : public BattlePowerUp {
public:
    int itemsToNotConsumeCount = 1;

    void OnBattleStart(Character&) override { currentItemsUsed = 0; }
    // The allowance is renewed here for each turn; the reset at the start of battle clears what an
    // earlier battle left.
    void OnStartTurn(Character&) override { currentItemsUsed = 0; }
    void OnItemEnqueued(Item& item, Character&) override {
        if (currentItemsUsed >= itemsToNotConsumeCount) return;
        // Any enqueued item takes up one of the free places, consumable or not.
        currentItemsUsed++;
        // This use is still to be counted, and leaves it at none.
        if (item.itemInfo->isConsumable()) item.persistanData().currentUses = -1;
        item.ResetTurnUses();
        Activate();
    }
    void OnBattleEnd(Character& character) override {
        // An item whose use was never counted after being enqueued would still stand at -1 and
        // carry a free use into the next battle. Raising it to 0 prevents that, while a count of 2
        // stays 2.
        for (auto* item : character.inventory->Items())
            item->persistanData().currentUses = std::max(0, item->persistanData().currentUses);
        BattlePowerUp::OnBattleEnd(character);
    }

    REFLECT_TYPE(ItemMasterPowerUp, BattlePowerUp, itemsToNotConsumeCount)

private:
    int currentItemsUsed = 0; // this turn
};

// Consumables are full again after a won battle.
class UnlimitedPowerUp : public BattlePowerUp {
public:
    void OnBattleEnd(Character& character) override {
        // Goes through the inventory's stored data instead of its live items. Entries without item
        // info, or without a state for their slot, are passed over.
        for (auto& item : character.inventory->data->itemData)
            if (item.itemInfo && item.itemInfo->isConsumable())
                if (auto state = character.inventory->data->FindState(item.slot)) state->currentUses = 0;
        BattlePowerUp::OnBattleEnd(character);
    }

    REFLECT_TYPE(UnlimitedPowerUp, BattlePowerUp)
};

} // namespace
