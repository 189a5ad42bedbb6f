#include "arena/arena_drop_slots.h"

#include "arena/arena_economy_so.h"
#include "core/purse.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(ArenaTrash, Component, valueLabel)
REFLECTION_TYPE(ArenaItemUpgrade, Component, valueLabel, ribbonImg, canPurchaseColor, canNotPurchaseColor)

void ArenaTrash::UpdateValue(Rarity rarity) {
    valueLabel->text = std::to_string(ArenaEconomySO::Get().GetTrashValue(rarity));
}
void ArenaTrash::ResetValue() { valueLabel->text = "?"; }

void ArenaItemUpgrade::UpdateValue(const ItemScriptable& itemInfo) {
    ResetValue();
    valueLabel->text = "-";
    if (!itemInfo.Upgrade) return;
    int price = ArenaEconomySO::Get().GetUpgradeValue(itemInfo.rarity);
    valueLabel->text = std::to_string(price);
    if (Purse::OfRun().CanPay({.gold = float(price)})) ribbonImg->color = canPurchaseColor;
}
void ArenaItemUpgrade::ResetValue() {
    valueLabel->text = "?";
    ribbonImg->color = canNotPurchaseColor;
}
