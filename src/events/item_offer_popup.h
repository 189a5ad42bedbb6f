// A dialog with cards above the hero's own: what is dragged down belongs to the hero.
#pragma once

#include "app/base_pop_up.h"

class AbsorbSlot;
class BackpackInventory;
class InventoryTabs;
class Item;
class ItemScriptable;

// The hero's cards can be moved as well, and the slime swallows what is in the way.
class ItemOfferPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ItemOfferPopup)

protected:
    struct Offer {
        std::shared_ptr<ItemScriptable> item;
        std::string metadata; // what it remembers
    };

    void ShowOffers(const std::vector<Offer>& shown); // once; what finds no place isn't offered
    virtual void OnKept(const Offer& offer) = 0;      // it lies among the hero's cards; saves that
    virtual void OnSwallowed(const Offer& offer) = 0; // by the slime; saves that

    Ref<BackpackInventory> offers;
    Ref<InventoryTabs> own;
    Ref<AbsorbSlot> absorbSlot;

private:
    void FitOffers();
    void HideFreeCells();
    void OnOfferRemoved(Item* card);
    void Tell(void (ItemOfferPopup::*what)(const Offer&)); // about the one that was removed

    std::optional<Offer> removed; // on its way to where it was dropped
};
