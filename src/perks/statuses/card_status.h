// A status that sits on some of its bearer's item cards as well.
#pragma once

#include "items/inventory.h"
#include "perks/statuses/status_effect.h"

class CardStatus : public StatusEffect {
public:
    REFLECTED(CardStatus)

    int itemsToApply = 0; // cards that one application reaches
    int AmountOfOne() const override { return std::max(itemsToApply, 1); }
    int CardCount() const { return std::max(CurrentStacks, 1) * AmountOfOne(); } // that all reach

    // By chance, those that take energies and are free of it.
    void ApplyInventory(Inventory& inventory, Character& from) override;
    void ApplyToItem(Item& card) override;
    void RemoveFromItem(Item& card) override;

protected:
    static std::vector<Item*> FreeCards(const Inventory& inventory, std::initializer_list<::StatusType> of);
    void ApplyToSome(std::vector<Item*> cards, int count);
    std::vector<Item*> MarkedCards() const;

    Ref<Inventory> inventory; // once it was applied
};

// A card's status that changes what every energy on it is worth.
class EnergyRateStatus : public CardStatus, public IEnergyMultiplier {
public:
    REFLECTED(EnergyRateStatus)

    float EnergyMultiplier() const override { return Duration == 0 ? 1 : Rate(); }
    // The newcomer takes over the cards of the live one.
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void ApplyToItem(Item& card) override;
    void RemoveFromItem(Item& card) override;

protected:
    virtual float Rate() const = 0;
};
