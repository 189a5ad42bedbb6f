// One offer of the arena's shop: a card that is bought by dragging it to the hero's own, and a lock that keeps it.
#pragma once

#include "arena/arena_shop.h"
#include "engine/object.h"

class Button;
class Image;
class Item;
class Label;

class ArenaItem : public Component {
public:
    REFLECTED_TYPE(ArenaItem)

    Event<> OnLockStateRefreshed;
    Event<ArenaItem*> OnItemPurchase; // the card lies among the hero's

    void SetupItem(const ArenaShop::Offer& offer);
    void UpdateView(); // the price and the card's numbers, for the hero of the moment
    void FreezeItem(bool locked);
    bool IsLocked() const { return isLocked; }
    void Close(); // nothing is for sale any more

protected:
    void Awake() override;

private:
    void OnItemGrabbed(Item*) { FreezeItem(false); }
    void OnItemDropped(Item* card);

    Ref<Object> itemContainer;
    Ref<Button> lockedIconBtn, unlockedIconBtn; // the one that is shown says how it stands
    Ref<Label> priceLabel;
    Ref<Image> ribbonImg;
    Color canPurchaseColor, canNotPurchaseColor;
    Ref<Item> currentItemInstance;
    bool isLocked = false;
};
