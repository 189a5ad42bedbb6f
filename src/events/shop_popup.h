// A shop on the way: cards for gold on one side, an anvil for the hero's own on the other.
//
// Its stock is made once for each map, and what is left of it stays with the run.
#pragma once

#include "core/map_records.h"
#include "engine/definition.h"
#include "map/option_popup.h"
#include "zones/weighted_rarity.h"

class Anvil;
class BackpackInventory;
class Button;
class Item;
class ItemData;
class ItemScriptable;
class Label;

class ShopPopup : public OptionPopup {
public:
    REFLECTED_TYPE(ShopPopup)

    Ref<BackpackInventory> Inventory;

    // Of heroes with certain perks.
    bool firstIsFree = false;
    float AnvilDiscount = 1; // what they pay of all prices; shown when it is less than that

    ShopData CurrentShopData;
    std::vector<std::string> PurchasedItemsNames, UpgradedItemsNames; // on this visit

    void Close() override;

protected:
    void Start() override;

private:
    using Items = std::vector<Shared<ItemScriptable>>;

    void SetupShop();
    void Restore(ItemData& stock, const ShopData& saved);
    void Generate(ItemData& stock);
    bool TryAddItem(ItemData& stock, const ItemScriptable& item);
    void ShowStock(const ItemData& stock);
    void ShowWhetherOpen();
    std::string StockKey() const;

    void OnItemGrab(Item* item);
    void OnDropItem(Item* item);
    void OnItemPurchase(Item* item);
    void ShowPrices();
    int PriceOf(const ItemScriptable& item) const;

    float AnvilPrice() const;
    void OnAnvilChanged();
    void OnConfirmButton();

    void ChangeShopTab();
    void CloseButtonCallback();

    Items allForceItems, allPosiblesItems; // always there; by chance
    int MinItemsCount = 0, MaxItemsCount = 0;
    std::vector<WeightedList<WeightedRarity>> RarityWeightedList; // by map level; the last one serves all later ones

    Ref<Object> closedShopView, openShopView, shopView, anvilView, discountView;
    Ref<Button> shopViewButton, anvilViewButton, closeButton, confirmUpgradeButton;
    Ref<Object> costContainer; // of the card in the player's hand
    Ref<Label> costLabel, confirmButtonLabel;
    Ref<Anvil> anvil;
};
