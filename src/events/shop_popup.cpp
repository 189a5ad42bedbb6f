/*
 * Runs a shop with two sides: a grid of cards to buy and an anvil that upgrades the hero's own for
 * gold. On start the stock is either restored from the run or drawn anew, then laid out and
 * priced. CurrentShopData follows what lies in the grid and is copied to the hero before each save
 * of the stock, so a restart brings back what was left. AnvilDiscount and firstIsFree have to be
 * set before the popup starts if the first prices shown are to include them.
 */
#include "events/shop_popup.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "core/quest_events.h"
#include "core/random_extensions.h"
#include "engine/numbers.h"
#include "engine/palette.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "events/anvil.h"
#include "events/event_run.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "map/map_tile.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(ShopPopup, OptionPopup, Inventory, allForceItems, allPosiblesItems, MinItemsCount, MaxItemsCount,
                RarityWeightedList, closedShopView, openShopView, shopView, anvilView, discountView, shopViewButton,
                anvilViewButton, closeButton, confirmUpgradeButton, costContainer, costLabel, confirmButtonLabel, anvil)

void ShopPopup::Start() {
    SetupShop();
    OptionPopup::Start();
    closeButton->OnClick.Add(this, &ShopPopup::CloseButtonCallback);
    shopViewButton->OnClick.Add(this, &ShopPopup::ChangeShopTab);
    anvilViewButton->OnClick.Add(this, &ShopPopup::ChangeShopTab);
    // Both tab buttons share one handler that merely toggles, so the button of the side already
    // shown has to be locked, or a click on it would lead away.
    shopViewButton->SetInteractable(false);
    confirmUpgradeButton->OnClick.Add(this, &ShopPopup::OnConfirmButton);
    anvil->OnChanged.Add(this, &ShopPopup::OnAnvilChanged);
    anvil->Show(Hero());
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &ShopPopup::ShowPrices);
}

// ---- the stock

std::string ShopPopup::StockKey() const { return CurrentZone().zoneName + std::to_string(Record().mapLevel); }

// Decides between three cases. Saved stock is restored if it belongs to this tile or still has
// cards in it; otherwise a tile not yet filled gets new stock; otherwise the shop stays empty.
// Once the shop on tile 7 is bought out, its saved list is empty but the tile matches, so coming
// back restores nothing and shows it closed instead of filling it again.
void ShopPopup::SetupShop() {
    auto stock = ItemData::CreateInstance({3, 3}, {});
    auto& hero = Hero();
    int tile = mapTile ? mapTile->Index() : -1;
    auto* filled = hero.FilledShops.Find(StockKey());
    bool isFilled = filled && *filled == tile;
    if (hero.ShopData && (isFilled || !hero.ShopData->allItemIDs.empty())) Restore(*stock, *hero.ShopData);
    else if (!isFilled) {
        Generate(*stock);
        hero.FilledShops[StockKey()] = tile;
    }
    // Assigned only now because Restore reads the old list while TryAddItem builds the new one.
    // Saved cards that were unknown or found no room drop out of the run here.
    hero.ShopData = CurrentShopData;
    Game().SavePlayerState();
    ShowStock(*stock);
}

void ShopPopup::Restore(ItemData& stock, const ShopData& saved) {
    auto known = allPosiblesItems;
    known.insert(known.end(), allForceItems.begin(), allForceItems.end());
    // The order of the ids matters: each card takes the first free place, so another order may
    // leave no room for the last ones.
    for (int id : saved.allItemIDs) {
        auto item = std::find_if(known.begin(), known.end(), [&](auto& each) { return each->ItemID == id; });
        if (item != known.end()) TryAddItem(stock, **item);
    }
}

// The forced items go in first, while the grid is empty, and don't use up the drawn count. That
// count is a number of attempts: with 3, a rarity that has no candidates left and a card that
// doesn't fit each cost one, leaving a single new card.
void ShopPopup::Generate(ItemData& stock) {
    int count = Random.Next(MinItemsCount, MaxItemsCount + 1);
    for (auto& item : allForceItems) TryAddItem(stock, *item);
    auto level = size_t(Record().mapLevel);
    // Map levels past the end use the last entry: with 3 entries, level 5 gives min(5, 2) = 2. The
    // list needs at least one entry.
    auto& chances = RarityWeightedList.at(std::min(level, RarityWeightedList.size() - 1));
    auto left = allPosiblesItems;
    // On a run that is the same for everybody the CanBeShown filter is left out, so it can't make
    // one player's choice of cards differ from another's.
    if (!Hero().Rules().sameForEverybody) std::erase_if(left, [](auto& item) { return !item->CanBeShown(); });
    for (; count > 0; count--) {
        auto rarity = chances.Get(&Random)->rarity;
        Items candidates;
        std::copy_if(left.begin(), left.end(), std::back_inserter(candidates),
                     [&](auto& item) { return item->rarity == rarity; });
        if (candidates.empty()) continue;
        auto item = GetRandom(Random, candidates);
        // Taken out whether or not it fits, so one entry can't be drawn twice.
        std::erase(left, item);
        TryAddItem(stock, *item);
    }
}

// The id is noted only once a place is found, which keeps CurrentShopData in step with the grid.
bool ShopPopup::TryAddItem(ItemData& stock, const ItemScriptable& item) {
    auto place = stock.FirstFreePlace(item.size);
    if (!place) return false;
    stock.AddItem(ItemSerializableData::Create(*place, item.ItemID));
    CurrentShopData.allItemIDs.push_back(item.ItemID);
    return true;
}

void ShopPopup::ShowStock(const ItemData& stock) {
    Inventory->Setup(stock, nullptr, StatsOf(Hero()), true, true);
    std::vector<std::string> names;
    for (auto* card : Inventory->Items()) {
        EventRun::Acknowledge(*card->itemInfo, true);
        names.push_back(card->itemInfo->Name);
        card->OnGrabItem.Add(this, &ShopPopup::OnItemGrab);
        card->OnDropItem.Add(this, &ShopPopup::OnDropItem);
    }
    Inventory->OnItemRemoved.Add(this, &ShopPopup::OnItemPurchase);
    ShowPrices();
    ShowWhetherOpen();
    CrashReportContext::TrackActionOpenShop(names);
}

void ShopPopup::ShowWhetherOpen() {
    bool isOpen = !Inventory->Items().empty();
    openShopView->SetActive(isOpen);
    closedShopView->SetActive(!isOpen);
}

// First called from ShowStock, before Start has shown the hero's cards on the anvil, and later on
// each change of state. OnAnvilChanged therefore has to cope with an anvil that offers nothing
// yet.
void ShopPopup::ShowPrices() {
    for (auto* card : Inventory->Items()) {
        card->SetPrice(PriceOf(*card->itemInfo));
    }
    discountView->SetActive(AnvilDiscount < 1);
    OnAnvilChanged();
}

int ShopPopup::PriceOf(const ItemScriptable& item) const {
    int price = item.goldCost();
    // The discount covers the cards as well as the anvil, and it is the reduction that gets
    // rounded, not the price. A card of 15 at AnvilDiscount 0.8 loses Round(3) and costs 12.
    return firstIsFree ? 0 : price - Round(float(price) * (1 - AnvilDiscount));
}

// ---- buying

void ShopPopup::OnItemGrab(Item* item) {
    costLabel->text = std::to_string(item->Price());
    costContainer->SetActive(true);
}
void ShopPopup::OnDropItem(Item*) { costContainer->SetActive(false); }

void ShopPopup::OnItemPurchase(Item* item) {
    PurchasedItemsNames.push_back(item->itemInfo->Name);
    GameAnalyticsManager::TriggerDecisions("ShopPopup", "purchase_" + std::to_string(item->itemInfo->ItemID));
    // The list is built anew from the cards that remain, so the one just bought can't come back
    // with the next Restore.
    CurrentShopData.allItemIDs.clear();
    // The large ones first, or there might be no room for all when they are laid out again.
    auto left = Inventory->Items();
    std::ranges::stable_sort(left, std::greater(),
                             [](auto* card) { return card->itemInfo->size.x * card->itemInfo->size.y; });
    for (auto* card : left) {
        auto& ids = CurrentShopData.allItemIDs;
        int id = card->itemInfo->ItemID;
        if (std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
    }
    AudioSystem::TriggerEvent("OnBuyItem");
    auto* quests = QuestEvents::Instance();
    // The exchange clears the flag along with the test, so a second purchase on this visit neither
    // counts as free nor marks the tile again.
    if (std::exchange(firstIsFree, false)) {
        Record().MarkAsPickPocketed(mapTile->Index());
        quests->OnItemPickPocketedFromShop.Raise();
    }
    Hero().ShopData = CurrentShopData;
    Game().SavePlayerState();
    if (Inventory->Items().empty()) quests->OnAllItemsFromShopPurchased.Raise();
    ShowWhetherOpen();
    CrashReportContext::TrackActionItemPurchased(item->itemInfo->Name);
}

// ---- the anvil

float ShopPopup::AnvilPrice() const {
    // An upgrade costs twice the gold cost of the better card, times the discount: 10 at 0.75
    // makes Round(0.75 * 20) = 15. With nothing to upgrade it is 0.
    auto better = anvil->Better();
    return better ? float(Round(AnvilDiscount * float(2 * better->goldCost()))) : 0;
}

void ShopPopup::OnAnvilChanged() {
    confirmButtonLabel->text = NumberText(AnvilPrice());
    auto& tag = *confirmButtonLabel->GetObject().Parent();
    auto tooDear = GoldMissing(AnvilPrice(), Purse::OfRun().Gold());
    tag.SetActive(anvil->Better() != nullptr);
    tag.Need<Image>().color = Palette::Get(tooDear ? "TooDear" : "Affordable");
    auto reason = anvil->WhyNot();
    // What the anvil objects to comes before missing gold; the latter locks the button only if the
    // anvil has no reason of its own.
    LockWith(*confirmUpgradeButton, reason ? reason : tooDear);
}

void ShopPopup::OnConfirmButton() {
    // The test for a better card comes first, so nothing is paid when there is none. The price has
    // to be taken before Upgrade, since it depends on what the anvil offers at that moment.
    if (!anvil->Better() || !Purse::OfRun().Pay({AnvilPrice()})) return;
    auto better = anvil->Upgrade();
    UpgradedItemsNames.push_back(better->Name);
    GameAnalyticsManager::TriggerDecisions("ShopPopup", "shop_upgrade_" + std::to_string(better->ItemID));
    AudioSystem::TriggerEvent("OnArmoryUpgrade");
    Game().SavePlayerState();
}

// ---- coming and going

void ShopPopup::ChangeShopTab() {
    bool toAnvil = shopView->IsActive();
    shopView->SetActive(!toAnvil);
    anvilView->SetActive(toAnvil);
    shopViewButton->SetInteractable(toAnvil);
    anvilViewButton->SetInteractable(!toAnvil);
}

void ShopPopup::CloseButtonCallback() {
    // Closing waits until no card is held, and a second click during closing is ignored, so the
    // decision is reported once.
    if (IsClosing() || InventoryManagement::IsCardHeld()) return;
    GameAnalyticsManager::TriggerDecisions("ShopPopup", "close");
    EndOption(false);
    Close();
}

void ShopPopup::Close() {
    // Asked before the base class closes, so that calling Close again doesn't report the visit
    // twice.
    if (!IsClosing()) CrashReportContext::TrackActionClosedShop(PurchasedItemsNames, UpgradedItemsNames);
    OptionPopup::Close();
}
