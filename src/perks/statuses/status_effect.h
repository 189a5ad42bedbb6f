// A condition that a combatant carries in battle: damage over time, locked cards, changed rates,
// guards, songs. The definition is a template; whoever gets the status carries a copy of its own.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/event.h"
#include "engine/numbers.h"
#include "engine/object.h"
#include "engine/text/texts.h"
#include "perks/statuses/status_type.h"

class Character;
class Energy;
class Inventory;
class Item;
class ItemAction;

// Multiplies every energy put on a card. Cards hold a Ref<IEnergyMultiplier>: one that is gone multiplies nothing.
class IEnergyMultiplier {
public:
    virtual ~IEnergyMultiplier() = default;
    virtual float EnergyMultiplier() const = 0;
};

// What the energies in an item make of a status that its action carries.
struct EnergyInfluence {
    int extraInfluence = 0; // further copies of it
    float RedEnergyStatEffectiveness = 0, GreenEnergyStatEffectiveness = 0, BlueEnergyStatEffectiveness = 0,
          WhiteEnergyStatEffectiveness = 0;
    int RedEnergyStatIncrease = 0, GreenEnergyStatIncrease = 0, BlueEnergyStatIncrease = 0, WhiteEnergyStatIncrease = 0;
};

class StatusEffect : public Definition,
                     public EnergyInfluence,
                     public Referable,
                     public std::enable_shared_from_this<StatusEffect> {
public:
    REFLECTED(StatusEffect)

    SpriteRef Icon;
    TemplateRef StatusParticle;     // on a combatant with a status of this type
    TemplateRef StatusItemParticle; // on cards that carry it
    bool Dispellable = true;
    int Duration = 0; // it ends at an update that finds 0 here; below 0 it never does
    bool isDebuff = false;
    std::string audioEvent; // when it is first applied
    float EfficiencyMultiplier = 0;

    void ApplyEnergyEfficiencyMultiplier(float itemStatusEffectsEfficiencyMultiplier, float redEffectiveness,
                                         float greenEffectiveness, float blueEffectiveness, float whiteEffectiveness);

    int CurrentStacks = 0; // of a live one
    Event<> OnEffectEnded_EV;

    virtual ::StatusType StatusType() const = 0;
    bool CanBeWashedOff() const { return Dispellable && StatusType() != ::StatusType::Fatigue; } // one by one
    virtual std::vector<::StatusType> ResilientStatusFamily() const { return {StatusType()}; }

    // Texts of its kind, with the numbers of this one.
    std::string Name() const { return Text("name"); }
    std::string Description() const { return GetLocalizedDescriptionWithEfficency(""); }
    std::string GetLocalizedDescriptionWithEfficency(const std::string& efficency) const;
    std::string Summary() const { return Text("summary", TooltipArguments()); }
    std::string Tooltip(const Item* card = nullptr) const; // of the icon beside a combatant, or the mark on a card
    virtual std::string IconCount() const { return ""; }   // the number on that icon
    virtual int AmountOfOne() const { return 1; } // that each further copy adds to the number in its description
    // How fast its bearer breathes. The slowest of its statuses counts; none: this one doesn't mind.
    virtual std::optional<float> IdleSpeed() const { return {}; }
    virtual TemplateRef GetItemStatusEffectItemParticle(const Item&) const { return StatusItemParticle; }

    // A live one: template->Clone()->Init(*template). Clone alone is a plain copy, with no stacks.
    std::shared_ptr<StatusEffect> Clone() const;
    std::shared_ptr<StatusEffect> Init(const StatusEffect& copy) const;

    // Applying.
    virtual bool CanBeApplied(const Character&) const { return true; }
    virtual bool CanStackWith(const StatusEffect& /*statusToStack*/) const { return true; }
    // Called on the live one with a plain copy of the newcomer; what it answers takes the live one's place.
    virtual std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                         Character* from);
    virtual void ApplyInventory(Inventory&, Character& /*from*/) {} // marks cards; also after it was stacked
    virtual void ApplyToItem(Item&) {}
    virtual void RemoveFromItem(Item&) {} // takes all of that back: it has ended, or was washed off
    virtual void Apply(Character& ownCharacter, Character& from); // not when it was stacked
    virtual void OnEffectEnded() { OnEffectEnded_EV.Raise(); }
    virtual void AfterUpdatingCharacterView(Character&) {}

    // Turns and cards of the combatant that carries it.
    virtual void OnStartTurn(Character&) {}
    virtual void OnEndTurn(Character&) {}
    virtual void OnItemEnqueued(Character&, Item&) {}

    // Only the cards that it marks.
    virtual void OnUseEnergy(Character&, Item&, Energy&) {}
    virtual void OnProyectEnergy(Character&, Item&, Energy*) {} // none: it hovers no more
    virtual void OnUseItem(Character&, Item&) {}

    // What it receives.
    virtual void BeforeAction(Character&, Item* /*itemUsed*/, ItemAction&) {}
    virtual void OnPreTakeDamage(Character&, Element, float& /*damage*/) {}
    virtual void OnPostDamageTaken(Character&) {}
    virtual void OnPreHeal(Character&, float& /*heal*/) {}
    virtual void OnPreShield(Character&, float& /*shield*/) {}

    // What it does to others; previews ask as well.
    virtual void ModificateItemAction(ItemAction&) const {}
    virtual void OnAddDamage(const Character&, const ItemAction&, float& /*damage*/) const {} // before the power-ups
    virtual void OnDamageMultiplier(const Character&, const ItemAction&, float& /*damage*/) const {} // after them
    virtual void OnApplyActionToTarget(Character&, const ItemAction&) {}

protected:
    // The numbers in its texts. In a description the efficiency, often empty, follows the first of them.
    virtual TextArguments DescriptionArguments(const std::string& /*efficency*/) const { return {}; }
    virtual TextArguments TooltipArguments() const { return {}; }
    virtual TextArguments MarkArguments(const Item&) const { return TooltipArguments(); } // on a card
    static TextArgument WithEfficency(int number, const std::string& efficency);

private:
    std::string Text(std::string_view part, const TextArguments& arguments = {}) const;
};

bool HasStatus(const std::vector<std::shared_ptr<StatusEffect>>& statuses, StatusType type);
