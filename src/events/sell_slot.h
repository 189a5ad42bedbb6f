// The shop's CardPlaces for the hero's own cards. While a card is held they show its price there.
#pragma once

#include "items/card_place.h"

class Label;
struct OnItemGrabbedEvent;

class CardCounter : public CardPlace {
public:
    REFLECTED(CardCounter)

    bool Takes(const Item& card) const override; // the hero's own

protected:
    void Awake() override;
    virtual void ShowValue(const Item* held) = 0; // none: nothing is held

    Ref<Label> valueLabel;

private:
    void OnItemGrabbed(const OnItemGrabbedEvent& event);
    void OnItemReleased() { ShowValue(nullptr); }
};

// Buys them.
class SellSlot : public CardCounter {
public:
    REFLECTED_TYPE(SellSlot)

    void Drop(Item& card) override; // asks first

protected:
    void ShowValue(const Item* held) override;
    virtual int Value(const Item& card) const; // 0: nobody buys it

private:
    void Sell(const Ref<Item>& card);
};
