// Where the player's own cards are brought in the arena's shop: to be sold, or to be made better.
#pragma once

#include "events/sell_slot.h"

class Image;

class ArenaTrash : public SellSlot {
public:
    REFLECTED_TYPE(ArenaTrash)

protected:
    int Value(const Item& card) const override;
};

class ArenaItemUpgrade : public CardCounter {
public:
    REFLECTED_TYPE(ArenaItemUpgrade)

    void Drop(Item& card) override; // asks first

protected:
    void ShowValue(const Item* held) override;

private:
    void Upgrade(const Ref<Item>& card);

    Ref<Image> ribbonImg;
    Color canPurchaseColor, canNotPurchaseColor;
};
