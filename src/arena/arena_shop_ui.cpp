/*
 * Puts the goods of the shop on the screen and passes purchases on to it. Open has the shop fill
 * its offers, makes a card for each and begins to listen for changes of state, which redraw gold,
 * cards and buttons. Cards and offers are matched by index alone, so both lists have to change
 * together. Cards are bought through OnItemPurchase, the goods of the buttons through Purchase,
 * and both save the player's state afterwards.
 */
#include "arena/arena_shop_ui.h"

#include "app/audio_system.h"
#include "arena/arena_item.h"
#include "arena/arena_manager.h"
#include "arena/arena_price_button.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/numbers.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "events/event_run.h"
#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"
#include "run/owed_choices.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ArenaShopUI, Component, arenaItemTemplate, places, goldLabel, goldCostLabel, rerollShopButton,
                expButtonView, hpButtonView, allEnergyUpgrades)

static SeededRandom& ItemStream() { return ArenaManager::Instance()->SeedSubSystem->ItemsSeededSystem.Random; }

// That stream begins anew with each visit, which must not bring the same new offers again.
static SeededRandom ChanceOfNewOffers() {
    // The text joins seed, level and number of rerolls, so the same visit gives the same chance
    // again, while a further reroll gives another. Seed "AB" at level 3 after 2 rerolls makes "AB
    // 3 2".
    auto& arena = ArenaManager::ArenaState();
    auto what = arena.seed + " " + std::to_string(arena.arenaLevel) + " " + std::to_string(arena.reRollTimes);
    return SeededRandom(SeedManager::ConvertSeedToEightDigitInt(what));
}

void ArenaShopUI::Awake() {
    auto& bus = LiveScene::Current()->GameEventSystem;
    bus.AddEventListener(this, &ArenaShopUI::OnItemGrabbed);
    bus.AddEventListener<OnItemReleasedEvent>(this, &ArenaShopUI::OnItemReleased);
    bus.AddEventListener<OnItemInfoOpenEvent>(this, &ArenaShopUI::OnItemReleased);
    for (auto& button : Buttons()) button->OnPressed.Add(this, &ArenaShopUI::Purchase);
    // Nothing is held yet, so the cost label starts hidden.
    OnItemReleased();
}

void ArenaShopUI::Open() {
    shop.Open(ItemStream());
    ShowOffers();
    UpdateView();
    // Added after the first UpdateView, so changes of state before Open don't redraw a shop
    // without offers.
    LiveScene::Current()->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &ArenaShopUI::UpdateView);
}

void ArenaShopUI::Close() {
    for (auto& item : AllArenaItems) item->Close();
    for (auto& button : Buttons()) button->button->SetInteractable(false);
}

std::vector<Ref<ArenaPriceButton>> ArenaShopUI::Buttons() const {
    std::vector all{rerollShopButton, expButtonView, hpButtonView};
    all.insert(all.end(), allEnergyUpgrades.begin(), allEnergyUpgrades.end());
    return all;
}

void ArenaShopUI::ShowOffers() {
    // A place is free if no card in AllArenaItems has it as parent. A destroyed card must
    // therefore have left that list before its place can be used again.
    auto isFree = [&](auto& place) {
        return std::ranges::none_of(AllArenaItems, [&](auto& item) { return item->GetObject().Parent() == place; });
    };
    // Cards already there stand for the first offers, so only the rest is made: with 2 cards and 6
    // offers it runs for the indices 2 to 5. There must be a free place for each new card, as the
    // search result is used without a test.
    for (size_t i = AllArenaItems.size(); i < shop.offers.size(); i++) {
        auto place = std::ranges::find_if(places, isFree);
        auto* item = arenaItemTemplate.Instantiate<ArenaItem>(place->Get());
        item->SetupItem(shop.offers[i]);
        item->OnItemPurchase.Add(this, &ArenaShopUI::OnItemPurchase);
        item->OnLockStateRefreshed.Add(this, &ArenaShopUI::OnLockStateRefreshed);
        AllArenaItems.push_back(item);
        EventRun::Acknowledge(*shop.offers[i].item, true);
    }
}

void ArenaShopUI::UpdateView() {
    goldLabel->text = NumberText(Hero().Gold);
    for (auto& item : AllArenaItems) item->UpdateView();
    for (auto& button : Buttons()) button->UpdateState(shop);
}

void ArenaShopUI::OnLockStateRefreshed() {
    // The event doesn't say which card changed, so the locks of all are copied to the offers with
    // the same index. This has to happen before Keep and the save, or they would work with the old
    // locks.
    for (size_t i = 0; i < AllArenaItems.size(); i++) shop.offers[i].isFrozen = AllArenaItems[i]->IsLocked();
    shop.Keep();
    Game().saveManager->SaveGameState();
    rerollShopButton->UpdateState(shop);
}

// ---- buying

void ArenaShopUI::OnItemPurchase(ArenaItem* bought) {
    auto found = std::ranges::find(AllArenaItems, bought);
    auto index = size_t(found - AllArenaItems.begin());
    // Fetched before BuyCard, while the index still belongs to this offer; the report below needs
    // the name.
    auto item = shop.offers[index].item;
    shop.BuyCard(index); // it could be picked up, so it can be paid
    AudioSystem::TriggerEvent("OnBuyItem");
    AllArenaItems.erase(found);
    bought->GetObject().Destroy();
    auto& arena = ArenaManager::ArenaState();
    // Purchases are reported for ranked runs only.
    if (arena.isRanked)
        GameAnalyticsManager::TriggerArenaBuyItem(Hero().baseStats.Level, Hero().playerClass, arena.arenaLevel,
                                                  item->Name);
    Game().SavePlayerState();
}

void ArenaShopUI::Purchase(ArenaPriceButton* pressed) {
    // Made before Buy, so that it rests on the level and the reroll count as they were when the
    // button was pressed.
    auto chance = ChanceOfNewOffers();
    if (!shop.Buy(pressed->goods, pressed->energyType, chance)) return;
    AudioSystem::TriggerEvent("OnBuyItem");
    if (pressed->goods == ArenaGoods::Offers) {
        // Locked cards stay where they are and keep their order. ShowOffers then fills the places
        // of the others, counting on the kept offers to come first in shop.offers.
        std::erase_if(AllArenaItems, [](auto& item) {
            if (!item->IsLocked()) item->GetObject().Destroy();
            return !item->IsLocked();
        });
        ShowOffers();
    }
    Game().SavePlayerState();
    // Asked after the save, so the purchase is already kept while the player still chooses.
    if (Hero().HasPendingLevelUpSelection()) StartTask(OwedChoices::Ask(OwedChoices::When::OnMap));
}

// ---- a card in the player's hand

void ArenaShopUI::OnItemGrabbed(const OnItemGrabbedEvent& event) {
    // Only a card that is still in the shop has a cost to show; one the hero owns already can be
    // grabbed too.
    goldCostLabel->GetObject().SetActive(event.Item->InShop());
    goldCostLabel->text = "-" + std::to_string(event.Item->Price());
}

void ArenaShopUI::OnItemReleased() { goldCostLabel->GetObject().SetActive(false); }
