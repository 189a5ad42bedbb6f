// Where a dragged item card may go: the cells of a grid, a shop's counter, the slime's mouth ...
//
//     class Well : public CardPlace {
//         bool Takes(const Item& card) const override { return !card.InShop(); }
//         void Drop(Item& card) override { AskAbout(card, "ConfirmDiscardPopup"); }
//     };
#pragma once

#include "engine/ui/pointer.h"

class Item;

class CardPlace : public Component, public DropTarget {
public:
    REFLECTED(CardPlace)

    virtual bool Takes(const Item& card) const = 0; // all others go back to where they were
    virtual void Hover(Item*) {}                    // one that it takes moves over it; none: no longer
    virtual void Drop(Item& card) = 0;              // a card that isn't moved now goes back as well

    // The one under the finger, if it takes the card.
    static CardPlace* Below(const PointerEvent& event, const Item& card);

    void OnDrop(PointerEvent& event) final;

protected:
    static void AskAbout(Item& card, std::string_view dialog); // an IItemDialog
};

// Asks the player about one item card: "ConfirmBuyPopup", "ConfirmPickItemPopup", "ConfirmDiscardPopup".
class IItemDialog {
public:
    virtual ~IItemDialog() = default;
    virtual void Setup(Item* item) = 0;
};

// A shop's counter.
class BuySlot : public CardPlace {
public:
    REFLECTED_TYPE(BuySlot)

    bool Takes(const Item& card) const override;
    void Drop(Item& card) override { AskAbout(card, "ConfirmBuyPopup"); }
};

// Where an offered item is accepted.
class PickSlot : public CardPlace {
public:
    REFLECTED_TYPE(PickSlot)

    bool Takes(const Item& card) const override;
    void Drop(Item& card) override { AskAbout(card, "ConfirmPickItemPopup"); }
};
