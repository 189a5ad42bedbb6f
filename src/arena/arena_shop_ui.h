// The goods of the arena's shop on the screen: six cards, and a row of buttons.
#pragma once

#include "arena/arena_shop.h"
#include "engine/object.h"

class ArenaItem;
class ArenaPriceButton;
class Item;
class Label;
struct OnItemGrabbedEvent;

class ArenaShopUI : public Component {
public:
    REFLECTED_TYPE(ArenaShopUI)

    ArenaShop shop;
    std::vector<Ref<ArenaItem>> AllArenaItems; // in the order of its offers

    Ref<ArenaPriceButton> rerollShopButton, expButtonView, hpButtonView;
    std::vector<Ref<ArenaPriceButton>> allEnergyUpgrades;

    void Open();
    void Close(); // the run is over: everything can be seen, nothing bought

protected:
    void Awake() override;

private:
    std::vector<Ref<ArenaPriceButton>> Buttons() const;
    void ShowOffers(); // those that aren't there yet, and no others
    void UpdateView();
    void OnItemPurchase(ArenaItem* bought);
    void OnLockStateRefreshed();
    void Purchase(ArenaPriceButton* pressed);
    void OnItemGrabbed(const OnItemGrabbedEvent& event);
    void OnItemReleased();

    TemplateRef arenaItemTemplate;
    std::vector<Ref<Object>> places; // one for each card
    Ref<Label> goldLabel;
    Ref<Label> goldCostLabel; // of the card in the player's hand
};
