/*
 * Joins a pointer to somebody's gold with one to his resources, so that paying and earning change
 * the records themselves. A Purse owns neither and must not outlive them. Pay asks CanPay before
 * it takes anything, which keeps a refused price from being paid in part.
 */
#include "core/purse.h"

#include "core/account.h"
#include "core/current_run.h"

REFLECTION(Price, void, gold, resources)

// Gold goes into a battle with the hero's copy; resources stay in his record.
Purse Purse::OfRun() {
    auto* live = Game().RealCurrentPlayerState();
    return {&(live ? *live : Hero()).Gold, &Record().resources};
}

Purse Purse::OfAccount() { return {&Account().Gold, &Account().resources}; }
Purse Purse::Of(PlayerStateData& hero) { return {&hero.Gold, &hero.resources}; }

float Purse::Amount(const ResourceDefinition& resource) const { return resources->GetAmount(resource); }

// Having exactly the price is enough, and without resources in the price the gold alone decides.
bool Purse::CanPay(const Price& price) const {
    return price.gold <= Gold() && std::ranges::all_of(price.resources, [&](const ResourceRequirement& cost) {
               return cost.quantity <= Amount(*cost.resourceDefinition);
           });
}

bool Purse::Pay(const Price& price) {
    if (!CanPay(price)) return false;
    *gold -= price.gold;
    for (auto& cost : price.resources) resources->Remove(*cost.resourceDefinition, cost.quantity);
    return true;
}

void Purse::Earn(const Price& price) {
    *gold += price.gold;
    for (auto& cost : price.resources) resources->Add(*cost.resourceDefinition, cost.quantity);
}
