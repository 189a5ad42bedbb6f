#include "items/inventory_backpack_ui.h"

#include "app/popup_manager.h"
#include "arena/arena_drop_slots.h"
#include "arena/arena_economy_so.h"
#include "arena/confirm_arena_popup.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/purse.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "items/under_finger.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(InventoryBackpackUI, InventoryTabs, trash, itemUpgrade, itemOrderButton)

static PlayerState* Run() { return Game().RealCurrentPlayerState(); }

void InventoryBackpackUI::Start() {
    InventoryTabs::Start();
    auto& bus = LiveScene::Current()->GameEventSystem;
    bus.AddEventListener(this, &InventoryBackpackUI::OnItemGrabbed);
    bus.AddEventListener(this, &InventoryBackpackUI::OnItemReleased);
    OnItemPreviewOpened.Add(this, &InventoryBackpackUI::OnItemPreviewOpen);
}

void InventoryBackpackUI::Setup(PlayerState& playerState) {
    ShowItems(playerState);
    trash->ResetValue();
    itemUpgrade->ResetValue();
}

void InventoryBackpackUI::OnItemGrabbed(const OnItemGrabbedEvent& event) {
    blockInventoryChange = false;
    auto& item = *event.Item;
    if (!Holds(item)) {
        Tween::KillAll(item);
        Tween::Scale(item, glm::length(vec3(mainInventory->GetTransform().Matrix()[0])), 0.2f);
        return;
    }
    grabbedItem = &item;
    trash->UpdateValue(item.itemInfo->rarity);
    itemUpgrade->UpdateValue(*item.itemInfo);
    OnAnyItemGrabbed.Raise();
}

void InventoryBackpackUI::Forget() {
    grabbedItem = nullptr;
    blockInventoryChange = false;
    trash->ResetValue();
    itemUpgrade->ResetValue();
    OnAnyItemReleased.Raise();
}

void InventoryBackpackUI::OnItemPreviewOpen(Item*) {
    Forget();
    blockInventoryChange = true;
}

void InventoryBackpackUI::OnItemReleased(const OnItemReleasedEvent& event) {
    auto& item = *event.Item;
    if (!Holds(item)) return Tween::KillAll(item);
    if (UnderFinger<ArenaTrash>()) return AskToSell(item);
    if (UnderFinger<ArenaItemUpgrade>() && item.itemInfo->Upgrade) return AskToUpgrade(item);
    Forget();
}

void InventoryBackpackUI::AskToSell(Item& item) {
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmArenaPopup>("ConfirmArenaPopup");
    popup->Setup(&item);
    popup->SetupCoins("+" + std::to_string(ArenaEconomySO::Get().GetTrashValue(item.itemInfo->rarity)));
    popup->OnConfirmDiscard.Add(this, &InventoryBackpackUI::OnTrashConfirmed);
    blockInventoryChange = true;
    OnAnyItemAbsorbed.Raise();
}

void InventoryBackpackUI::OnTrashConfirmed(Item* item, bool confirmed) {
    if (confirmed) {
        Purse::OfRun().Earn({.gold = float(ArenaEconomySO::Get().GetTrashValue(item->itemInfo->rarity))});
        LiveScene::Tell(OnStateModificatedEvent());
    }
    Forget();
}

void InventoryBackpackUI::AskToUpgrade(Item& item) {
    int price = ArenaEconomySO::Get().GetUpgradeValue(item.itemInfo->rarity);
    auto* popup = PopupManager::Instance()->OpenPopup<ConfirmArenaPopup>("ConfirmArenaUpgradePopup");
    popup->Setup(&item);
    popup->SetupCoins("-" + std::to_string(price));
    popup->SetupUpgrade(*item.itemInfo->Upgrade, item.HostStats);
    // The new card takes the cells of the old one.
    bool fits = item.itemInfo->Upgrade->size == item.itemInfo->size;
    if (!fits || !Purse::OfRun().CanPay({.gold = float(price)})) popup->DisableConfirmButton();
    popup->OnConfirmDiscard.Add(this, &InventoryBackpackUI::UpgradeItem);
    blockInventoryChange = true;
    OnAnyItemUpgraded.Raise();
}

void InventoryBackpackUI::UpgradeItem(Item* item, bool confirmed) {
    if (confirmed) {
        auto& upgrade = *item->itemInfo->Upgrade;
        bool isMain = item->inventory == mainInventory;
        Run()->AddItem(upgrade, item->slotPosition, isMain);
        auto& items = isMain ? *Run()->currentInventory : *Run()->currentBackpack;
        items.FindState(item->slotPosition)->metadata = item->persistanData().metadata;

        auto& arena = Game().CurrentGameState()->arenaState;
        if (arena.isRanked)
            GameAnalyticsManager::TriggerArenaBuyItem(Run()->baseStats.Level, Run()->playerClass, arena.arenaLevel,
                                                      upgrade.Name);
        Purse::OfRun().Pay({.gold = float(ArenaEconomySO::Get().GetUpgradeValue(item->itemInfo->rarity))});
        LiveScene::Tell(OnStateModificatedEvent());
    }
    Forget();
}
