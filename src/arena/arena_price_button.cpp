/*
 * Shows one of the shop's standing goods with its price and passes a press on to listeners; it
 * buys nothing itself. UpdateState works everything out anew from the shop, the run's purse and
 * the hero. It has to run again after whatever changes one of them, as a reroll raises the price
 * of the next.
 */
#include "arena/arena_price_button.h"

#include "app/hint.h"
#include "arena/arena_economy_so.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/energy_scriptable.h"
#include "core/current_run.h"
#include "core/purse.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ArenaPriceButton, Component, goods, energyType, button, costLabel, gainLabel, icon, canPurchaseColor,
                canNotPurchaseColor)

void ArenaPriceButton::Awake() {
    button->OnClick.Add(this, [this] { OnPressed.Raise(this); });
}

void ArenaPriceButton::UpdateState(const ArenaShop& shop) {
    int price = ArenaShop::Price(goods, energyType);
    auto tooDear = GoldMissing(float(price), Purse::OfRun().Gold());
    costLabel->text = std::to_string(price);
    costLabel->color = tooDear ? canNotPurchaseColor : canPurchaseColor;
    // Having nothing to sell outranks missing gold. Has is false only for new offers, so the other
    // goods lock on gold alone.
    LockWith(*button, shop.Has(goods) ? tooDear : LocalizedText{"Arena", "arena_all_kept"});
    int gain = goods == ArenaGoods::Health ? ArenaEconomySO::HPPerUpgrade
                                           : ArenaEconomySO::Get().GetExpCost(Hero().baseStats.Level - 1).Exp;
    if (gainLabel) gainLabel->text = "+" + std::to_string(gain);
    if (goods != ArenaGoods::Energy) return;
    auto energy = EnergyManager::Instance().FindEnergy(energyType, Hero().playerClass);
    if (energy) icon->sprite = energy->Background;
}
