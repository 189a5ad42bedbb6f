#include "arena/arena_price_button.h"

#include "arena/arena_economy_so.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/energy_scriptable.h"
#include "core/current_run.h"
#include "core/purse.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ArenaPriceButton, Component, goods, energyType, button, costLabel, expLabel, icon, canPurchaseColor,
                canNotPurchaseColor)

void ArenaPriceButton::Awake() {
    button->OnClick.Add(this, [this] { OnPressed.Raise(this); });
}

void ArenaPriceButton::UpdateState(const ArenaShop& shop) {
    int price = ArenaShop::Price(goods, energyType);
    bool affordable = Purse::OfRun().CanPay({.gold = float(price)});
    costLabel->text = std::to_string(price);
    costLabel->color = affordable ? canPurchaseColor : canNotPurchaseColor;
    button->SetInteractable(affordable && shop.Has(goods));
    if (expLabel)
        expLabel->text = "+" + std::to_string(ArenaEconomySO::Get().GetExpCost(Hero().baseStats.Level - 1).Exp);
    if (goods != ArenaGoods::Energy) return;
    auto energy = EnergyManager::Instance().FindEnergy(energyType, Hero().playerClass);
    if (energy) icon->sprite = energy->Background;
}
