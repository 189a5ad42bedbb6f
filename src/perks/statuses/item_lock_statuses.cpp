// Statuses that keep item cards from being played, and what protects from them.
#include "battle/combatants/character.h"
#include "items/item_action.h"
#include "items/item_scriptable.h"
#include "perks/statuses/card_status.h"

namespace {

using Kind = StatusType;

class StunStatus : public CardStatus {
public:
    std::shared_ptr<StatusEffect> antiStunStatus; // what one gets who was stunned altogether

    Kind StatusType() const override { return Kind::Stun; }
    bool CanBeApplied(const Character& character) const override {
        return !HasStatus(character.currentStats->statusEffects, Kind::AntiStun);
    }
    void ApplyToItem(Item& card) override {
        card.forcedExhaust = true;
        CardStatus::ApplyToItem(card);
    }
    void RemoveFromItem(Item& card) override {
        card.forcedExhaust = false;
        CardStatus::RemoveFromItem(card);
    }
    void OnEndTurn(Character& character) override {
        Duration--;
        if (FreeCards(*character.inventory, {Kind::Stun}).empty())
            character.ApplyStatusEffect({antiStunStatus}, &character);
    }

    REFLECT_TYPE(StunStatus, CardStatus, antiStunStatus)

protected:
    TextArguments DescriptionArguments(const std::string&) const override { return {CardCount()}; }
};

class AntiStunStatus : public StatusEffect {
public:
    Kind StatusType() const override { return Kind::AntiStun; }
    void OnStartTurn(Character&) override { Duration--; }

    REFLECT_TYPE(AntiStunStatus, StatusEffect)

protected:
    TextArguments TooltipArguments() const override { return {Duration}; }
};

// Turned to stone: no hit hurts, and no card with a limit of uses can be played.
class PetrifyStatus : public CardStatus {
public:
    Kind StatusType() const override { return Kind::Petrify; }
    std::optional<float> IdleSpeed() const override { return 0.f; }
    bool CanStackWith(const StatusEffect&) const override { return false; }
    void ApplyInventory(Inventory& cards, Character&) override {
        for (auto* card : FreeCards(cards, {})) ApplyToItem(*card);
    }
    void ApplyToItem(Item& card) override {
        card.itemInfo->currentTurnUses = card.itemInfo->UsesPerTurn;
        // At each start of a turn it comes back to cards that it marks already.
        if (HasStatus(card.statusEffects, Kind::Petrify)) card.UpdateView();
        else CardStatus::ApplyToItem(card);
    }
    void RemoveFromItem(Item& card) override {
        card.itemInfo->currentTurnUses = 0;
        CardStatus::RemoveFromItem(card);
    }
    void OnStartTurn(Character& character) override {
        if (Duration > 0) ApplyInventory(*character.inventory, character);
    }
    void OnPreTakeDamage(Character&, Element, float& damage) override { damage = 0; }
    void OnEndTurn(Character&) override { Duration--; }
    TemplateRef GetItemStatusEffectItemParticle(const Item& card) const override {
        return card.itemInfo->UsesPerTurn > 0 ? StatusItemParticle : TemplateRef(); // the others can be played
    }

    REFLECT_TYPE(PetrifyStatus, CardStatus)

protected:
    TextArguments TooltipArguments() const override { return {Duration}; }
};

} // namespace
