#include "core/purse.h"

#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"

REFLECTION(Price, void, gold, resources)

Purse Purse::OfRun() {
    auto& game = Game();
    auto* live = game.RealCurrentPlayerState();
    if (!live) live = game.playerState.get();
    auto& record = game.CurrentPlayerState();
    return {live ? &live->Gold : nullptr, record ? &record->resources : nullptr};
}

Purse Purse::OfAccount() {
    auto* account = Game().CurrentGameState();
    return {account ? &account->Gold : nullptr, account ? &account->resources : nullptr};
}

float Purse::Amount(const ResourceDefinition& resource) const { return resources ? resources->GetAmount(resource) : 0; }

bool Purse::CanPay(const Price& price) const {
    return price.gold <= Gold() && std::ranges::all_of(price.resources, [&](const ResourceRequirement& cost) {
               return cost.quantity <= Amount(*cost.resourceDefinition);
           });
}

bool Purse::Pay(const Price& price) {
    if (!CanPay(price)) return false;
    if (gold) *gold -= price.gold;
    if (resources)
        for (auto& cost : price.resources) resources->Remove(*cost.resourceDefinition, cost.quantity);
    return true;
}

void Purse::Earn(const Price& price) {
    if (gold) *gold += price.gold;
    if (resources)
        for (auto& cost : price.resources) resources->Add(*cost.resourceDefinition, cost.quantity);
}
