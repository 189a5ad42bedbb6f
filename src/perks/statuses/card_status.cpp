/*
 * Chooses cards at random and puts one shared status object on them, so a change to its duration
 * shows on them all. ApplyInventory keeps the inventory for MarkedCards, and ApplyToSome draws
 * from what FreeCards lets through. ApplyToItem and RemoveFromItem are virtual, which lets
 * EnergyRateStatus keep a card's multipliers in step with its statuses.
 */
#include "perks/statuses/card_status.h"

#include "battle/flow/battle_manager.h"

REFLECTION(CardStatus, StatusEffect, itemsToApply)
REFLECTION(EnergyRateStatus, CardStatus)

std::vector<Item*> CardStatus::FreeCards(const Inventory& inventory, std::initializer_list<::StatusType> of) {
    // A copy, so the filter below leaves the inventory alone.
    auto cards = inventory.Items();
    std::erase_if(cards, [&](Item* card) {
        return !card->CanBeFilled() ||
               std::any_of(of.begin(), of.end(), [&](auto type) { return HasStatus(card->statusEffects, type); });
    });
    return cards;
}

std::vector<Item*> CardStatus::MarkedCards() const {
    std::vector<Item*> cards;
    if (!inventory) return cards;
    // Looks for this very object, not for its type.
    for (auto* card : inventory->Items())
        if (std::find(card->statusEffects.begin(), card->statusEffects.end(), shared_from_this()) !=
            card->statusEffects.end())
            cards.push_back(card);
    return cards;
}

void CardStatus::ApplyInventory(Inventory& cards, Character&) {
    inventory = &cards;
    ApplyToSome(FreeCards(cards, {StatusType()}), itemsToApply);
}

void CardStatus::ApplyToSome(std::vector<Item*> cards, int count) {
    auto& random = BattleManager::Instance()->BattleRandom().StatusEffectsSeededSystem.Random;
    for (; count > 0 && !cards.empty(); count--) {
        auto chosen = cards.begin() + random.Next(int(cards.size()));
        ApplyToItem(**chosen);
        // A drawn card leaves the list, so none is chosen twice; 3 asked of 2 cards stops after 2.
        cards.erase(chosen);
    }
}

void CardStatus::ApplyToItem(Item& card) {
    card.statusEffects.push_back(shared_from_this());
    card.UpdateView();
}

void CardStatus::RemoveFromItem(Item& card) {
    std::erase(card.statusEffects, shared_from_this());
    card.UpdateView();
}

void EnergyRateStatus::ApplyToItem(Item& card) {
    // Goes in before the base call, which updates the view.
    card.energyMultipliers.push_back(this);
    CardStatus::ApplyToItem(card);
}

void EnergyRateStatus::RemoveFromItem(Item& card) {
    std::erase(card.energyMultipliers, Ref<IEnergyMultiplier>(this));
    CardStatus::RemoveFromItem(card);
}

std::shared_ptr<StatusEffect> EnergyRateStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                               Character* from) {
    auto& newcomer = static_cast<EnergyRateStatus&>(*currentState);
    for (auto* card : MarkedCards()) {
        RemoveFromItem(*card);
        // The qualified call skips overrides such as the one in PaceStatus, which would also
        // remove the opposite status.
        newcomer.EnergyRateStatus::ApplyToItem(*card);
    }
    return CardStatus::IncreaseStatus(currentState, from);
}
