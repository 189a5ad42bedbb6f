// A dialog with cards above the hero's own: what is dragged down belongs to the hero.
#pragma once

#include "core/item_records.h"
#include "map/option_popup.h"

class AbsorbSlot;
class BackpackInventory;
class Button;
class InventoryTabs;
class Item;
class ItemScriptable;

// The hero's cards can be moved as well, and the slime swallows what is in the way.
class ItemOfferPopup : public OptionPopup {
public:
    REFLECTED_TYPE(ItemOfferPopup)

protected:
    void ShowOffers(const std::vector<WholeCard>& shown); // what finds no place isn't offered
    std::vector<Item*> OfferedCards() const;
    virtual void OnKept(const WholeCard& offer) = 0;      // it is the hero's; saves that
    virtual void OnSwallowed(const WholeCard& offer) = 0; // by the slime; saves that

    // The player wants no more: these fly to the slime, then the dialog closes.
    void SwallowAndClose(const std::vector<Item*>& cards);
    void CloseSoon(); // once the slime has swallowed; nothing can be moved meanwhile

    Ref<BackpackInventory> offers;
    Ref<InventoryTabs> own;
    Ref<AbsorbSlot> absorbSlot;

private:
    void Listen();
    void FitOffers();
    void HideFreeCells();
    void OnOfferRemoved(Item* card);
    void Tell(void (ItemOfferPopup::*what)(const WholeCard&)); // about the one that was removed

    std::optional<WholeCard> removed; // on its way to where it was dropped
    bool listens = false;
    float panelHeight = 0, room = 0; // as drawn
};
