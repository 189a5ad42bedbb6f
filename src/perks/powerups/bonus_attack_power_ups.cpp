// Power-ups that strike by themselves.
#include "app/audio_system.h"
#include "app/localization_manager.h"
#include "battle/combatants/character.h"
#include "battle/flow/pending_blow.h"
#include "battle/view/battle_character_view.h"
#include "engine/numbers.h"
#include "items/item.h"
#include "items/item_action.h"
#include "perks/powerups/bonus_action.h"
#include "perks/powerups/target_watcher.h"
#include "perks/statuses/status_effect.h"

namespace {

// Strikes a moment later, at whom its holder aims at by then.
Task<> StrikeLater(Character& holder, ItemAction action, float delay) {
    // Lives in the coroutine's frame and so lasts until the strike has landed. The action is a
    // copy for the same reason, while the holder is only a reference and must outlive the wait.
    PendingBlow blow;
    AudioSystem::TriggerEvent("OnDaggerPerkWhoosh");
    co_await Seconds(delay);
    AudioSystem::TriggerEvent("OnDaggerPerkDamage");
    // The target is read after the wait and may be null or dead by now. LandBonusAction passes
    // over both.
    LandBonusAction(holder, action, {holder.Target});
}

class BlazingHastePowerUp : public BattlePowerUp {
public:
    ItemAction action;
    float delayDamage = 0;

    void OnEnergyUse(Character& character, Item& item) override {
        if (!HasStatus(item.statusEffects, StatusType::Haste)) return;
        // The count before the increment decides: the first, third and fifth energy find 0, 2 and
        // 4 and strike, the second and fourth do not.
        if (energyCount++ % 2 == 0) character.StartTask(StrikeLater(character, action, delayDamage));
        Activate();
    }

    REFLECT_TYPE(BlazingHastePowerUp, BattlePowerUp, action, delayDamage)

private:
    // Not reset between turns: after one energy in this turn, the first of the next turn is the
    // second and does not strike.
    int energyCount = 0; // put on hasted cards; every second one strikes
};

// Bursts after so many energies, as hard as it says: nothing of its holder strengthens it.
class ChargeEnergiesExplotePowerUp : public BattlePowerUp {
public:
    float totalEnergies = 1;
    int explotionDamage = 0;
    Element element = Element::fire;
    TemplateRef visualEffect; // of the burst, at its holder

    std::string IconCount() const override { return NumberText(currentEnergies); }
    void OnBattleStart(Character&) override { currentEnergies = 0; }
    void OnEnergyUse(Character& character, Item&) override {
        // With a total of 3, the third energy brings the count to 3, which empties it and sets off
        // the burst.
        if (float(++currentEnergies) >= totalEnergies) {
            currentEnergies = 0;
            if (character.View) visualEffect.TryInstantiate(&character.View->GetObject());
            character.StartTask(Burst(character, explotionDamage, element));
            Activate();
        }
    }

    REFLECT_TYPE(ChargeEnergiesExplotePowerUp, BattlePowerUp, totalEnergies, explotionDamage, element, visualEffect)

protected:
    TextArguments DescriptionArguments() const override {
        return {totalEnergies, LocalizationManager::GetDamageDescriptionFormat(explotionDamage, element)};
    }

private:
    // Static and given its values, so that after the wait it needs only the holder, not the
    // power-up.
    static Task<> Burst(Character& holder, int damage, Element element) {
        PendingBlow blow;
        co_await NextFrame();
        // Read after the wait and copied, since a hit may kill a target and so change the holder's
        // list while it is walked.
        auto targets = holder.targets;
        for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
            ShowStrike(**target, element);
            (*target)->CalculateAndApplyDamage(float(damage), element, false, false, true);
        }
    }

    int currentEnergies = 0;
};

class EarthquakePowerUp : public BattlePowerUp {
public:
    ItemAction action;
    float totalEarthquakeEnergies = 7;

    // Counts down: with 7 needed and 2 put in, the icon shows 5.
    std::string IconCount() const override { return NumberText(totalEarthquakeEnergies - currentEarthquakeEnergies); }
    void OnEnergyUse(Character& character, Item&) override {
        if (++currentEarthquakeEnergies >= totalEarthquakeEnergies) {
            // Emptied before the hit, so that whatever the hit sets off meets a fresh count.
            currentEarthquakeEnergies = 0;
            AudioSystem::TriggerEvent("EarthquakeDamage");
            // Lands at once, within the hook, where the bursts and daggers above wait in a task.
            LandBonusAction(character, action, character.targets, this);
            Activate();
        }
    }

    REFLECT_TYPE(EarthquakePowerUp, BattlePowerUp, action, totalEarthquakeEnergies)

private:
    float currentEarthquakeEnergies = 0;
};

// So many actions of one element in a row, each of which takes health, set that element free.
class ElementOverflowPowerUp : public TargetWatcher {
public:
    float timeToDamage = 5;
    ItemAction ActionToExecute;

    std::string IconCount() const override { return NumberText(timeToDamage - currentTimes); }
    Element IconElement() const override { return currentTimes > 0 ? prevElement : Element::NONE; }
    // The count needs no reset of its own: the first element that hurts differs from NONE, and
    // OnTargetHurt then starts from 0.
    void OnBattleStart(Character&) override { prevElement = Element::NONE; }
    void OnBeforeActionUse(ItemAction& action, Character& character) override {
        // AfterAction asks the same, so the base class gets both calls for an action or neither.
        // Without this, hits that come from no item would add to the row.
        if (!action.FromItem) return;
        // Opens the count for this action. OnTargetHurt closes it at the first hurt, so an area
        // hit on three targets adds one, not three.
        actionProcessed = false;
        // Kept for OnTargetHurt, which is told the damage but not the action.
        actionElement = action.element;
        TargetWatcher::OnBeforeActionUse(action, character);
    }
    void AfterAction(ItemAction& action, Character& character) override {
        if (action.FromItem) TargetWatcher::AfterAction(action, character);
    }

    REFLECT_TYPE(ElementOverflowPowerUp, TargetWatcher, timeToDamage, ActionToExecute)

protected:
    void OnTargetHurt(float) override {
        if (actionProcessed) return;
        actionProcessed = true;
        // The action that breaks the row is the first of the next one: fire, fire, ice leaves a
        // count of 1.
        if (actionElement != prevElement) currentTimes = 0;
        prevElement = actionElement;
        if (++currentTimes >= timeToDamage) {
            currentTimes = 0;
            AudioSystem::TriggerEvent("ElementOverflowDamage");
            // A copy, so that the configured action keeps its own element.
            auto overflow = ActionToExecute;
            overflow.element = actionElement;
            // Passing itself as silent keeps its own hooks out of the hit, which would otherwise
            // touch the state of the action still under way.
            LandBonusAction(*powerUpHost, overflow, {powerUpHost->Target}, this);
            Activate();
        }
    }

private:
    Element prevElement = Element::NONE, actionElement = Element::NONE;
    float currentTimes = 0;
    bool actionProcessed = false; // counts at most once
};

class EnergyLeakPowerUp : public BattlePowerUp {
public:
    ItemAction energyAction; // for each energy that was not used

    void OnEndTurn(Character& character) override {
        // Three energies left make three separate hits, each with its own run of the hooks. The
        // target is read again for each, so a later hit follows a change of aim.
        for (int i = 0; i < character.EnergyRemaining; i++)
            LandBonusAction(character, energyAction, {character.Target});
        Activate();
    }

    REFLECT_TYPE(EnergyLeakPowerUp, BattlePowerUp, energyAction)
};

// Starts one delayed strike for each item used, whatever the item does. Nothing is counted between
// uses.
class HiddenDaggerPowerUp : public BattlePowerUp {
public:
    ItemAction action;
    float delayDamage = 0;

    void OnItemUse(Item&, Character& character) override {
        character.StartTask(StrikeLater(character, action, delayDamage));
        Activate();
    }

    REFLECT_TYPE(HiddenDaggerPowerUp, BattlePowerUp, action, delayDamage)
};

class ItemExhaustDamagePowerUp : public BattlePowerUp {
public:
    ItemAction action;
    std::string eventSound;

    void OnItemUse(Item& item, Character& character) override {
        if (!item.LastActivationBeforeExhaustion()) return;
        AudioSystem::TriggerEvent(eventSound);
        character.StartTask(Strike(character, action));
        Activate();
    }

    REFLECT_TYPE(ItemExhaustDamagePowerUp, BattlePowerUp, action, eventSound)

private:
    // Takes the action by value because it runs on after OnItemUse has returned. The targets are
    // those of the next frame, and LandBonusAction skips the ones that have died by then.
    static Task<> Strike(Character& holder, ItemAction action) {
        PendingBlow blow;
        co_await NextFrame();
        LandBonusAction(holder, action, holder.targets);
    }
};

class ExplotingOnDeathPowerUp : public BattlePowerUp {
public:
    int damage = 0;
    Element damageElement = Element::fire;
    std::string eventSound;

    void OnDie(Character& character) override {
        AudioSystem::TriggerEvent(eventSound);
        // A copy, because one explosion may kill a target, whose own death may change the list in
        // the middle of the loop.
        auto targets = character.targets;
        for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
            // The damage goes straight to the target, not through LandBonusAction, so the dead
            // holder's power-ups get no hook for it.
            ShowStrike(**target, damageElement);
            (*target)->TakeDamage(float(damage), damageElement, false, true);
        }
    }

    REFLECT_TYPE(ExplotingOnDeathPowerUp, BattlePowerUp, damage, damageElement, eventSound)

protected:
    TextArguments DescriptionArguments() const override {
        return {LocalizationManager::GetDamageDescriptionFormat(damage, damageElement)};
    }
};

} // namespace
