// Slow and haste: cards on which an energy counts for less or more. On one card they cancel each other.
#include "battle/combatants/character.h"
#include "perks/statuses/card_status.h"

namespace {

using Kind = StatusType;

// What slow and haste share; a subclass gives only its rate, its opposite and, for haste, its own
// choice of cards.
class PaceStatus : public EnergyRateStatus {
public:
    std::optional<float> IdleSpeed() const override { return Rate(); }
    void ApplyToItem(Item& card) override {
        // The later one wins, they do not even out: a slowed card that gets haste is left with
        // haste.
        card.RemoveStatusEffect(Opposite());
        EnergyRateStatus::ApplyToItem(card);
    }
    void OnEndTurn(Character&) override { Duration--; }

    REFLECT(PaceStatus, EnergyRateStatus)

protected:
    virtual Kind Opposite() const = 0;
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(CardCount(), efficency)};
    }
    TextArguments TooltipArguments() const override { return {Duration}; }
};

class SlowStatus : public PaceStatus {
public:
    Kind StatusType() const override { return Kind::Slow; }

    REFLECT_TYPE(SlowStatus, PaceStatus)

protected:
    // Two energies count as one.
    float Rate() const override { return 0.5f; }
    Kind Opposite() const override { return Kind::Haste; }
};

class HasteStatusEffect : public PaceStatus {
public:
    Kind StatusType() const override { return Kind::Haste; }
    void ApplyInventory(Inventory& cards, Character&) override {
        inventory = &cards;
        // Cards that can still be played this turn come first.
        auto fresh = FreeCards(cards, {Kind::Haste});
        // Stable, so both groups keep the inventory's order, from which the random draw picks by
        // index.
        auto firstTired =
            std::stable_partition(fresh.begin(), fresh.end(), [](auto* card) { return !card->Exhausted(); });
        // Copied out before the erase below cuts them off.
        std::vector<Item*> tired(firstTired, fresh.end());
        fresh.erase(firstTired, fresh.end());
        // Counted before fresh is moved away. With 3 to apply, 2 fresh cards leave 1 for the
        // tired; 4 fresh ones give -1, and ApplyToSome then does nothing.
        int left = itemsToApply - int(fresh.size());
        ApplyToSome(std::move(fresh), itemsToApply);
        ApplyToSome(std::move(tired), left);
    }

    REFLECT_TYPE(HasteStatusEffect, PaceStatus)

protected:
    float Rate() const override { return 2; }
    Kind Opposite() const override { return Kind::Slow; }
};

} // namespace
