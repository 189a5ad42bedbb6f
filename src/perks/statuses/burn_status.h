// Fire on item cards: who puts an energy on a burning card gets hurt.
#pragma once

#include "perks/statuses/card_status.h"

// Counts time at the end of a turn, while damage depends on energies alone: three energies used on
// burning cards hurt three times, each by burnDamage.
class BurnStatus : public CardStatus {
public:
    REFLECTED_TYPE(BurnStatus)

    int burnDamage = 0;                           // for each energy
    std::shared_ptr<StatusEffect> MegaBurnStatus; // what it becomes when there are too few cards to burn

    ::StatusType StatusType() const override { return ::StatusType::Burn; }
    std::vector<::StatusType> ResilientStatusFamily() const override { return {StatusType(), ::StatusType::MegaBurn}; }

    void ApplyInventory(Inventory& inventory, Character& from) override;
    void OnUseEnergy(Character& character, Item& item, Energy& energy) override;
    void OnEndTurn(Character&) override { Duration--; }

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override;
    TextArguments TooltipArguments() const override { return {burnDamage, Duration}; }
    TextArguments MarkArguments(const Item& card) const override;

private:
    void OnEnergyUsed(Energy* energy);
    void ForgetEnergy(Energy* energy);
    void ShowSpark(const Energy& energy) const;
    void OnEnemyTakeDamageByBurn(float change);
    // Static, with the status passed by value: the coroutine keeps its own shared pointer over the
    // wait, which a plain this would not do.
    static Task<> Burn(std::shared_ptr<BurnStatus> status, Character& character);

    // Set as an energy is put on a card; without it OnEnergyUsed neither shows a spark nor burns.
    Ref<Character> bearer;
};

class MegaBurnStatus : public BurnStatus {
public:
    REFLECTED_TYPE(MegaBurnStatus)

    ::StatusType StatusType() const override { return ::StatusType::MegaBurn; }
    // Steps past BurnStatus, whose version would try to grow again whenever free cards run short.
    void ApplyInventory(Inventory& inventory, Character& from) override { CardStatus::ApplyInventory(inventory, from); }
};
