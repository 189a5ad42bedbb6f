// Ice on item cards: they take no energy until it is broken, at the latest with the end of the turn.
#pragma once

#include "perks/statuses/card_status.h"

class FreezeStatus : public EnergyRateStatus {
public:
    REFLECTED_TYPE(FreezeStatus)

    int BaseFreezeHP = 1;                            // energies that break the ice of a card
    std::vector<TemplateRef> statusParticleBaseOnHP; // its look when so many are left, from one on

    ::StatusType StatusType() const override { return ::StatusType::Freeze; }
    TemplateRef GetItemStatusEffectItemParticle(const Item& card) const override;
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void ApplyInventory(Inventory& inventory, Character& from) override;
    void ApplyToItem(Item& card) override;
    void OnUseEnergy(Character& character, Item& card, Energy& energy) override;
    void OnProyectEnergy(Character& character, Item& card, Energy* energy) override;
    void OnEndTurn(Character&) override { Duration = 0; }

protected:
    float Rate() const override { return 0; }
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(CardCount(), efficency)};
    }
    TextArguments TooltipArguments() const override { return {BaseFreezeHP}; }
    TextArguments MarkArguments(const Item& card) const override { return {HP(card)}; }

private:
    void OnEnergyCharged(Item* card, EnergyType energyType, float fillPercent);
    int HP(const Item& card) const;

    std::map<const Item*, int> itemsHp; // energies still needed
};
