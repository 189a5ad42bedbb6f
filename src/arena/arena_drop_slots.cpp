#include "arena/arena_drop_slots.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "arena/arena_economy_so.h"
#include "arena/confirm_arena_popup.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ArenaTrash, SellSlot)
REFLECTION_TYPE(ArenaItemUpgrade, CardCounter, ribbonImg, canPurchaseColor, canNotPurchaseColor)

int ArenaTrash::Value(const ItemScriptable& item) const { return ArenaEconomySO::Get().GetTrashValue(item.rarity); }

static Price UpgradePrice(const ItemScriptable& item) {
    return {.gold = float(ArenaEconomySO::Get().GetUpgradeValue(item.rarity))};
}

// The better card takes the cells of the old one.
static bool CanBecomeBetter(const ItemScriptable& item) { return item.Upgrade && item.Upgrade->size == item.size; }

bool ArenaItemUpgrade::Takes(const Item& card) const {
    return CardCounter::Takes(card) && CanBecomeBetter(*card.itemInfo);
}

void ArenaItemUpgrade::ShowValue(const ItemScriptable* held) {
    bool possible = held && CanBecomeBetter(*held);
    valueLabel->text = possible ? std::to_string(int(UpgradePrice(*held).gold)) : held ? "-" : "?";
    bool affordable = possible && Purse::OfRun().CanPay(UpgradePrice(*held));
    ribbonImg->color = affordable ? canPurchaseColor : canNotPurchaseColor;
}

void ArenaItemUpgrade::Drop(Item& card) {
    auto price = UpgradePrice(*card.itemInfo);
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmArenaPopup>("ConfirmArenaUpgradePopup");
    popup->Setup(&card);
    popup->ShowGold("-" + std::to_string(int(price.gold)));
    popup->SetupUpgrade(*card.itemInfo->Upgrade, card.HostStats);
    if (!Purse::OfRun().CanPay(price)) popup->DisableConfirmButton();
    popup->OnConfirmedClicked.Add(this, [this, old = Ref<Item>(&card)] { Upgrade(old); });
}

void ArenaItemUpgrade::Upgrade(const Ref<Item>& card) {
    if (!card || !Purse::OfRun().Pay(UpgradePrice(*card->itemInfo))) return;
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    auto& hero = *Game().RealCurrentPlayerState();
    auto& better = *card->itemInfo->Upgrade;
    bool isMain = card->inventory->data == hero.currentInventory;
    vec2 slot = card->slotPosition;
    auto remembered = card->persistanData().metadata;
    hero.RemoveItem(slot, isMain);
    if (isMain) hero.currentInventory->OrderSlots.clear(); // it was made for other cards
    hero.AddItem(better, slot, isMain);
    (isMain ? hero.currentInventory : hero.currentBackpack)->FindState(slot)->metadata = remembered;
    auto& arena = Account().arenaState;
    if (arena.isRanked)
        GameAnalyticsManager::TriggerArenaBuyItem(hero.baseStats.Level, hero.playerClass, arena.arenaLevel,
                                                  better.Name);
    Game().SavePlayerState();
}
