/*
 * Gives the shop's two drop targets their prices and lets a card be upgraded. Dropping a card on
 * the upgrade slot only opens a popup; its confirmation leads to Upgrade, which does the work and
 * saves the run.
 */
#include "arena/arena_drop_slots.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/popup_manager.h"
#include "arena/arena_economy_so.h"
#include "arena/arena_shop.h"
#include "arena/confirm_arena_popup.h"
#include "core/account.h"
#include "core/current_run.h"
#include "core/purse.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ArenaTrash, SellSlot)
REFLECTION_TYPE(ArenaItemUpgrade, CardCounter, ribbonImg, canPurchaseColor, canNotPurchaseColor)

int ArenaTrash::Value(const Item& card) const { return ArenaEconomySO::Get().GetTrashValue(card.itemInfo->rarity); }

// The result tests as false when the run's gold is enough, so callers use it both as a check and
// as the reason to show.
static LocalizedText TooDear(int price) { return GoldMissing(float(price), Purse::OfRun().Gold()); }

void ArenaItemUpgrade::ShowValue(const Item* held) {
    auto price = held ? ArenaShop::UpgradePrice(*held->itemInfo) : std::nullopt;
    // A held card that can't be upgraded shows a dash, and no held card a question mark.
    valueLabel->text = price ? std::to_string(*price) : held ? "-" : "?";
    ribbonImg->color = price && !TooDear(*price) ? canPurchaseColor : canNotPurchaseColor;
}

void ArenaItemUpgrade::Drop(Item& card) {
    auto found = ArenaShop::UpgradePrice(*card.itemInfo);
    // Past this point the card has an Upgrade, which the popup dereferences below.
    if (!found) return Hint::Say(GetObject(), {"Arena", "arena_upgrade_best"});
    int price = *found;
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmArenaPopup>("ConfirmArenaUpgradePopup");
    popup->Setup(&card);
    popup->ShowGold("-" + std::to_string(price));
    popup->SetupUpgrade(*card.itemInfo->Upgrade, card.HostStats);
    // The popup opens even when the gold is short, and says why it can't be confirmed.
    if (auto reason = TooDear(price)) popup->DisableConfirmButton(reason);
    // Holds a Ref, because the card may be gone by the time the player confirms; Upgrade checks
    // it.
    popup->OnConfirmedClicked.Add(this, [this, old = Ref<Item>(&card)] { Upgrade(old); });
}

void ArenaItemUpgrade::Upgrade(const Ref<Item>& card) {
    // When UpgradeCard refuses, there is no sound, no report and no save.
    if (!card || !ArenaShop::UpgradeCard(*card->inventory->data, card->slotPosition)) return;
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    auto& hero = Hero();
    auto& arena = Account().arenaState;
    if (arena.isRanked)
        GameAnalyticsManager::TriggerArenaBuyItem(hero.baseStats.Level, hero.playerClass, arena.arenaLevel,
                                                  card->itemInfo->Upgrade->Name);
    Game().SavePlayerState();
}
