// Power-ups that change how hard their holder hits, or is hit.
#include <set>

#include "app/audio_system.h"
#include "battle/view/battle_character_view.h"
#include "engine/numbers.h"
#include "items/inventory.h"
#include "items/item_action.h"
#include "items/item_scriptable.h"
#include "perks/powerups/target_watcher.h"
#include "perks/statuses/burn_status.h"
#include "perks/statuses/freeze_status.h"
#include "perks/statuses/poison_status.h"

namespace {

// All of them round what they add, and see the damage as the ones before have left it.
void AddShare(float& damage, float fraction) { damage += float(Round(damage * fraction)); }

// On an icon, which has no room for a blank.
std::string Percent(float fraction) { return NumberText(double(fraction) * 100, 0) + "%"; }

// An empty list holds no element, so a power-up without any set affects nothing.
bool Holds(const std::vector<Element>& elements, Element element) {
    return std::find(elements.begin(), elements.end(), element) != elements.end();
}

using Statuses = std::vector<std::shared_ptr<StatusEffect>>;

// Of whom the character has in focus. An area hit asks about that one as well.
const Statuses& TargetStatuses(const Character* character) {
    // Something to refer to when there is no character or no target. Callers can then look through
    // the list without a check of their own.
    static const Statuses none;
    // The result points into the target's stats, so it is for use at once, not for keeping.
    return character && character->Target ? character->Target->currentStats->statusEffects : none;
}

// Counts types, not effects: two debuffs of one type and one of another give 2, since the set
// drops the repeat.
int CountKinds(const Statuses& statuses, bool debuffs) {
    std::set<StatusType> kinds;
    for (auto& status : statuses)
        if (status->isDebuff == debuffs) kinds.insert(status->StatusType());
    return int(kinds.size());
}

// ---- While a condition holds

class BigHandsPowerUp : public BattlePowerUp {
public:
    float damageMultiplierPerBigItem = 0;

    // The icon asks for the host, which is null outside battles, and Bonus then gives 0.
    std::string IconCount() const override { return Percent(Bonus(powerUpHost)); }
    void DamageMultiplier(Character* character, const ItemAction&, float& damage) const override {
        AddShare(damage, Bonus(character));
    }

    REFLECT_TYPE(BigHandsPowerUp, BattlePowerUp, damageMultiplierPerBigItem)

private:
    float Bonus(const Character* character) const {
        if (!character) return 0;
        // Counted anew at each call, so a change of the inventory shows in the next hit without
        // any hook. An item is big from two cells in either direction.
        auto items = character->inventory->Items();
        auto big = std::count_if(items.begin(), items.end(),
                                 [](auto* item) { return item->itemInfo->size.x >= 2 || item->itemInfo->size.y >= 2; });
        // With 0.1 for each and three big items the share is 0.3, which turns a hit of 20 into 26.
        return float(big) * damageMultiplierPerBigItem;
    }
};

class BreakerInstictPowerUp : public BattlePowerUp {
public:
    float PercentDamage = 0; // a fraction, here and below

    void DamageMultiplier(Character* character, const ItemAction&, float& damage) const override {
        // Without a character or a target the list is empty, the status is not found and the
        // damage stays as it is.
        if (HasStatus(TargetStatuses(character), StatusType::AntiStun)) AddShare(damage, PercentDamage);
    }

    REFLECT_TYPE(BreakerInstictPowerUp, BattlePowerUp, PercentDamage)

protected:
    // The text speaks of whole percents: 0.25 is told as 25.
    TextArguments DescriptionArguments() const override { return {PercentDamage * 100}; }
};

class ExtraDamageNoStatusEffectPowerUp : public BattlePowerUp {
public:
    float PercentDamage = 0;

    void DamageMultiplier(Character* character, const ItemAction&, float& damage) const override {
        // The target has to be checked here, because TargetStatuses gives an empty list without
        // one too, and that would pass for a target free of effects.
        if (character && character->Target && TargetStatuses(character).empty()) AddShare(damage, PercentDamage);
    }

    REFLECT_TYPE(ExtraDamageNoStatusEffectPowerUp, BattlePowerUp, PercentDamage)
};

class ExtraDamagePerBuffPowerUp : public BattlePowerUp {
public:
    float PercentDamage = 0; // for each kind of buff

    std::string IconCount() const override { return Percent(TotalPercentDamage); }
    void OnStatusEffectsApplied(Character& character) override {
        // With 0.1 for each kind, two buffs of one type and one of another make 0.2. The total is
        // set afresh, not added to, so repeated calls do not pile up.
        TotalPercentDamage = PercentDamage * float(CountKinds(character.currentStats->statusEffects, false));
    }
    void DamageMultiplier(Character* character, const ItemAction&, float& damage) const override {
        // Without a character there is no battle to speak of, and nothing is added.
        if (character) AddShare(damage, TotalPercentDamage);
    }

    REFLECT_TYPE(ExtraDamagePerBuffPowerUp, BattlePowerUp, PercentDamage)

private:
    float TotalPercentDamage = 0; // stays when buffs end, until the next one comes
};

class ExtraDamagePerStatusPowerUp : public BattlePowerUp {
public:
    float PercentDamage = 0; // for each kind of debuff

    void DamageMultiplier(Character* character, const ItemAction&, float& damage) const override {
        // No target means no kinds, a share of 0 and unchanged damage.
        AddShare(damage, PercentDamage * float(CountKinds(TargetStatuses(character), true)));
    }

    REFLECT_TYPE(ExtraDamagePerStatusPowerUp, BattlePowerUp, PercentDamage)
};

class WeakPointPowerUp : public BattlePowerUp {
public:
    float extraDamage = 0;

    void DamageMultiplier(Character* character, const ItemAction& action, float& damage) const override {
        // Both are needed, an action of the normal element and a weakened character in focus.
        if (action.element != Element::normal || !HasStatus(TargetStatuses(character), StatusType::Weaken)) return;
        AddShare(damage, extraDamage);
        Activate();
    }

    REFLECT_TYPE(WeakPointPowerUp, BattlePowerUp, extraDamage)
};

// ---- By element

class ElementDamagePowerUp : public BattlePowerUp {
public:
    float PercentDamage = 0;

    void DamageMultiplier(Character*, const ItemAction& action, float& damage) const override {
        if (action.element == Strengthened()) AddShare(damage, PercentDamage);
    }

    REFLECT(ElementDamagePowerUp, BattlePowerUp, PercentDamage)

protected:
    // Each subclass names its one element here, and the base compares it with that of the action.
    // What else the element gains is up to the hooks of the subclass.
    virtual Element Strengthened() const = 0;
};

// Its poison grows.
class ExtraEarthDamagePowerUp : public ElementDamagePowerUp {
public:
    void OnStartTurn(Character& character) override { OnEndTurn(character); } // that of others, too
    void OnEndTurn(Character& character) override {
        // Reaches the poison that is already on the targets, whoever put it there.
        // StrengthenStatuses takes care of what the holder's own actions are about to bring.
        for (auto* target : character.targets) LetGrow(target->currentStats->statusEffects);
    }
    void StrengthenStatuses(ItemAction& action) const override { LetGrow(action.debuffs); }

    REFLECT_TYPE(ExtraEarthDamagePowerUp, ElementDamagePowerUp)

protected:
    Element Strengthened() const override { return Element::earth; }

private:
    static void LetGrow(const Statuses& statuses) {
        // Sets the growth instead of adding to it, so the same poison may come by at each turn and
        // still stands at 2.
        for (auto& status : statuses)
            if (auto* poison = dynamic_cast<PoisonStatus*>(status.get())) poison->PoisonToModifyEachTurn = 2;
    }
};

// Its fire spreads to one more card.
class ExtraFireDamagePowerUp : public ElementDamagePowerUp {
public:
    void StrengthenStatuses(ItemAction& action) const override {
        for (auto* statuses : {&action.debuffs, &action.buffs})
            for (auto& status : *statuses)
                if (auto* burn = dynamic_cast<BurnStatus*>(status.get())) {
                    // Changes the status that the action carries, so a second call on the same
                    // action would add a second card. The hooks therefore have to work on a copy
                    // made for one use.
                    burn->itemsToApply++;
                    // Leaves both loops: of several burns only the first found grows, with the
                    // debuffs searched before the buffs.
                    return;
                }
    }

    REFLECT_TYPE(ExtraFireDamagePowerUp, ElementDamagePowerUp)

protected:
    Element Strengthened() const override { return Element::fire; }
};

// Its ice is harder to break.
class ExtraIceDamagePowerUp : public ElementDamagePowerUp {
public:
    void StrengthenStatuses(ItemAction& action) const override {
        // Unlike the fire above, this does not stop at the first: every freeze of the action gains
        // a point.
        for (auto* statuses : {&action.debuffs, &action.buffs})
            for (auto& status : *statuses)
                if (auto* freeze = dynamic_cast<FreezeStatus*>(status.get())) freeze->BaseFreezeHP++;
    }

    REFLECT_TYPE(ExtraIceDamagePowerUp, ElementDamagePowerUp)

protected:
    Element Strengthened() const override { return Element::ice; }
};

class ExtraFlatDamagePowerUp : public ItemPowerUp {
public:
    int flatDamageAdd = 0;
    std::vector<Element> elementsAffected;

    // Raises the action's own damage, so the shares of the multipliers come on top: 10 with 5
    // added is 15, and a fifth more makes 18. An action that deals no damage gets none from here.
    void ModificateItemAction(ItemAction& action) const override {
        if (action.Damage() > 0 && Holds(elementsAffected, action.element))
            action.DamageStat.CurrentValue += float(flatDamageAdd);
    }

    REFLECT_TYPE(ExtraFlatDamagePowerUp, ItemPowerUp, flatDamageAdd, elementsAffected)
};

class PercentDamagePowerUp : public BattlePowerUp {
public:
    float percent = 0; // 25 is a quarter
    bool toAllDamage = false;
    std::vector<Element> elementsAffected;

    void DamageMultiplier(Character*, const ItemAction& action, float& damage) const override {
        // In this order: half a point, as 15 % of 10, must not be lost before it is rounded.
        if (toAllDamage || Holds(elementsAffected, action.element)) damage += float(Round(damage * percent * 0.01f));
    }
    // For all damage the text takes the percentage alone. Otherwise it is told once for each
    // element, with the element's name as second argument.
    std::string Description() const override {
        if (toAllDamage) return description.With({percent}).Text();
        std::string text;
        for (auto element : elementsAffected)
            text += description.With({percent, LocalizedText{"ItemEffects", std::string(NameOf(element)), {}}}).Text();
        return text;
    }

    REFLECT_TYPE(PercentDamagePowerUp, BattlePowerUp, percent, toAllDamage, elementsAffected)
};

// ---- Growing through the battle

class DamageIncreaseOnHPPercBattlePowerUp : public BattlePowerUp {
public:
    float damageMultiplierIncrease = 1;      // 1.5 is half as much again
    float hpMissingPercentageActivation = 0; // at this share of its health, or less

    std::string IconCount() const override { return "x" + NumberText(damageIncreased ? damageMultiplierIncrease : 1); }
    // Start of turn, loss and healing each ask again, as health may have crossed the limit in
    // either direction.
    void OnStartTurn(Character& character) override { Check(character); }
    void OnTakeDamage(float, Character& character) override { Check(character); }
    void OnHeal(float, Character& character) override { Check(character); }
    void DamageMultiplier(Character*, const ItemAction&, float& damage) const override {
        if (damageIncreased) damage = float(Round(damage * damageMultiplierIncrease));
    }

    REFLECT_TYPE(DamageIncreaseOnHPPercBattlePowerUp, BattlePowerUp, damageMultiplierIncrease,
                 hpMissingPercentageActivation)

protected:
    TextArguments DescriptionArguments() const override {
        // Both are told in whole percents: 1.5 as 50, a limit of 0.3 as 30. The absolute value
        // lets a factor below 1 be told as well, 0.8 as 20.
        return {Round(std::abs(damageMultiplierIncrease - 1) * 100), Round(hpMissingPercentageActivation * 100)};
    }

private:
    void Check(const Character& character) {
        auto& stats = *character.currentStats;
        // The limit itself counts: at 0.5, 40 of 80 health switches it on and 41 does not.
        bool increased = hpMissingPercentageActivation >= stats.CurrentHP / stats.MaxHP();
        if (increased && !damageIncreased) AudioSystem::TriggerEvent("OnFlourishing");
        // Only a change touches icon and particles, so further hits below the limit do not start
        // them again.
        if (increased != damageIncreased) {
            Activate(0, increased);
            Steam(character, increased);
        }
        // Stored last, because the comparisons above need the state from before.
        damageIncreased = increased;
    }

    // That it is angry shows on the fighter itself, too.
    void Steam(const Character& character, bool on) {
        // An earlier effect goes first in either case, so switching on does not leave two at once.
        if (steam) steam->Destroy();
        if (on && character.View && character.View->statusParticles)
            steam = Object::TryInstantiate("Battle/Status/Rage", character.View->statusParticles.Get());
    }

    bool damageIncreased = false;
    Ref<Object> steam;
};

class DoubleDamagePowerUp : public BattlePowerUp {
public:
    int ActionsCooldown = 0; // hits before the doubled one

    // An armed power-up shows no number; until then the icon tells how many hits are in.
    std::string IconCount() const override { return Armed() ? "" : NumberText(totalActions); }
    void OnBattleStart(Character&) override { totalActions = 0; }
    // Counts only once the action is over, so every target of an armed action is hit twice as hard
    // before the count falls back.
    void AfterAction(ItemAction& action, Character&) override {
        // Actions on itself or without damage neither bring the doubled hit nearer nor use it up.
        if (action.self || action.Damage() <= 0) return;
        // With a cooldown of 2, two hits count to 1 and 2, the third is doubled and sets the count
        // to 0. A cooldown of 0 doubles each one.
        if (Armed()) totalActions = 0;
        else totalActions++;
        // The icon acts when the doubled hit is spent and when the next one is ready, and loops
        // only while one is ready.
        if (totalActions == 0 || Armed()) Activate(0, Armed());
    }
    void DamageMultiplier(Character*, const ItemAction&, float& damage) const override {
        if (Armed()) damage *= 2;
    }

    REFLECT_TYPE(DoubleDamagePowerUp, BattlePowerUp, ActionsCooldown)

private:
    bool Armed() const { return totalActions >= ActionsCooldown; }

    int totalActions = 0;
};

class ElementsDamageIncreasePowerUp : public BattlePowerUp {
public:
    float DamageIncreasePercent = 0; // 10 is a tenth, for each change of the element
    float TimesToIncrease = 0;       // at most

    // Percent expects a fraction, while the value here is 10 for a tenth.
    std::string IconCount() const override { return Percent(CurrentPercent() / 100); }
    Element IconElement() const override { return prevElement; }
    void OnBattleStart(Character&) override {
        prevElement = Element::NONE;
        times = 0;
    }
    void OnBeforeActionUse(ItemAction& action, Character&) override {
        // Raised before the return below, because AfterAction lowers it for every action. One
        // without damage would otherwise take it below 0.
        counted++;
        if (action.Damage() <= 0) return;
        // Must come before the element is stored, as TimesWith compares with the previous one.
        times = TimesWith(action.element);
        prevElement = action.element;
        if (times > 0) Activate();
    }
    void AfterAction(ItemAction&, Character&) override { counted--; }
    void DamageMultiplier(Character*, const ItemAction& action, float& damage) const override {
        // During an action its change is already in times; a preview has to add it first. With one
        // change so far and another element next, both ways come to 2, where adding it in both
        // would give 3.
        AddShare(damage, PercentOf(counted > 0 ? times : TimesWith(action.element)) * 0.01f);
    }

    REFLECT_TYPE(ElementsDamageIncreasePowerUp, BattlePowerUp, DamageIncreasePercent, TimesToIncrease)

private:
    float CurrentPercent() const { return PercentOf(times); }
    // Only the share is capped, not the count: at 10 with a limit of 3, five changes give 30.
    float PercentOf(int changes) const { return DamageIncreasePercent * std::min(float(changes), TimesToIncrease); }
    // The same element again drops the count to 0. The first element of a battle differs from NONE
    // and so already counts as a change.
    int TimesWith(Element element) const { return element == prevElement ? 0 : times + 1; }

    Element prevElement = Element::NONE;
    int times = 0;
    int counted = 0; // actions under way; previews ask before theirs is
};

// Armed by a whole round without losing health.
class FlourishingPowerUp : public BattlePowerUp {
public:
    float damageMultiplier = 0; // a fraction more

    std::string IconCount() const override { return useMultiplier ? "+" + Percent(damageMultiplier) : ""; }
    void OnTakeDamage(float, Character&) override {
        hasReceivedDamage = true;
        // Ends the bonus at once, not at the next turn.
        Arm(false);
    }
    void OnStartTurn(Character&) override {
        // Reads the flag before it is cleared below; the other way round the bonus would come
        // every turn.
        Arm(!hasReceivedDamage);
        if (useMultiplier) AudioSystem::TriggerEvent("OnFlourishing");
        hasReceivedDamage = false;
    }
    // From here on a new loss counts against the next start of turn. One during the turn has
    // already disarmed the bonus in OnTakeDamage.
    void OnEndTurn(Character&) override { hasReceivedDamage = false; }
    void DamageMultiplier(Character*, const ItemAction&, float& damage) const override {
        if (useMultiplier) AddShare(damage, damageMultiplier);
    }

    REFLECT_TYPE(FlourishingPowerUp, BattlePowerUp, damageMultiplier)

private:
    void Arm(bool armed) {
        // Only a change reaches the icon, so a second hit does not animate it again.
        if (armed != useMultiplier) Activate(0, armed);
        useMultiplier = armed;
    }

    bool hasReceivedDamage = true; // the first turn is never armed
    bool useMultiplier = false;
};

// Holds a share of extra damage that is added to each hit. The subclasses decide when it grows and
// when it falls back to 0, so none of them has to touch the damage itself.
class HitBonusPowerUp : public TargetWatcher {
public:
    float damagePercentPerHit = 0; // a fraction

    std::string IconCount() const override { return Percent(TotalPercentDamage); }
    void OnBattleStart(Character&) override { SetTotal(0); }
    void DamageMultiplier(Character*, const ItemAction&, float& damage) const override {
        AddShare(damage, TotalPercentDamage);
    }

    REFLECT(HitBonusPowerUp, TargetWatcher, damagePercentPerHit)

protected:
    TextArguments DescriptionArguments() const override { return {Round(damagePercentPerHit * 100)}; }
    void SetTotal(float total) { TotalPercentDamage = total; }

    float TotalPercentDamage = 0;
};

// Grows with each hurt it causes and starts over with its holder's turn: at 0.05, three hurts make
// 0.15, and a hit of 20 then deals 23.
class FrenzyPowerUp : public HitBonusPowerUp {
public:
    void OnStartTurn(Character&) override {
        SetTotal(0);
        Activate();
    }

    REFLECT_TYPE(FrenzyPowerUp, HitBonusPowerUp)

protected:
    void OnTargetHurt(float) override {
        SetTotal(TotalPercentDamage + damagePercentPerHit);
        Activate();
    }
};

// The other way round: grows with each damage its holder takes, and is spent as soon as a target
// is hurt.
class GainDamagePerTakeDamagePowerUp : public HitBonusPowerUp {
public:
    void OnTakeDamage(float, Character&) override { SetTotal(TotalPercentDamage + damagePercentPerHit); }

    REFLECT_TYPE(GainDamagePerTakeDamagePowerUp, HitBonusPowerUp)

protected:
    void OnTargetHurt(float) override { SetTotal(0); }
};

// ---- Taking less

class ResistancePowerUp : public BattlePowerUp {
public:
    float percent = 0; // 25 is a quarter, of what the action is worth by itself
    std::vector<Element> elementsAffected;

    void OnBeforeDamageByAction(Character&, const ItemAction& action, float& damage, bool) override {
        if (Holds(elementsAffected, action.element)) {
            // The share is of the action's own worth, not of what others have made of it: at 25,
            // an action worth 20 that has been raised to 30 loses 5 and leaves 25.
            damage -= float(Round(action.Damage() * percent * 0.01f));
            Activate();
        }
        // In this hook damage is positive, so 0 is the floor. Several resistances together cannot
        // turn a hit into a gain.
        damage = std::max(0.f, damage);
    }

    REFLECT_TYPE(ResistancePowerUp, BattlePowerUp, percent, elementsAffected)

protected:
    TextArguments DescriptionArguments() const override { return {percent}; }
};

class ToughPowerUp : public BattlePowerUp {
public:
    int DamageToReduce = 0;

    void OnBeforeTakeDamage(float& damage, Character&) override {
        // Here a loss is negative, so reducing means adding: with 5, -12 becomes -7, and -3 stops
        // at 0 instead of healing 2.
        damage = std::min(0.f, damage + float(DamageToReduce));
    }

    REFLECT_TYPE(ToughPowerUp, BattlePowerUp, DamageToReduce)

protected:
    TextArguments DescriptionArguments() const override { return {DamageToReduce}; }
};

// Survives what would kill it, once in a battle.
class LastStandPowerUp : public BattlePowerUp {
public:
    int Shield = 50;

    void OnBattleStart(Character&) override { hasBeenActivate = false; }
    void OnStartTurn(Character&) override {
        // The icon stays through the rest of the turn in which it was used and goes at the next
        // start.
        if (hasBeenActivate) RemoveIcon();
    }
    void OnBeforeLoseHealth(float& damage, Character& character) override {
        float health = character.currentStats->CurrentHP;
        // The damage is negative: at 10 health, -10 would leave 0 and is caught, while -9 leaves 1
        // and passes.
        if (hasBeenActivate || health + damage > 0) return;
        hasBeenActivate = true;
        // Leaves exactly 1 health: at 10, whatever was coming becomes -9.
        damage = -(health - 1);
        // This hit is already past the shields, so the new one is there for those that follow.
        character.UpdateShield(float(Shield), 1);
        Activate();
    }

    REFLECT_TYPE(LastStandPowerUp, BattlePowerUp, Shield)

protected:
    TextArguments DescriptionArguments() const override { return {Shield}; }

private:
    bool hasBeenActivate = false;
};

} // namespace
