// Several cards, of which the hero may take one.
#pragma once

#include "events/item_offer_popup.h"

class PlayerState;

class PickItemPopup : public ItemOfferPopup {
public:
    REFLECTED_TYPE(PickItemPopup)

    Event<std::shared_ptr<const ItemScriptable>> OnItemPicked;

    void Setup(const std::vector<std::shared_ptr<ItemScriptable>>& itemsToPickFrom, PlayerState&);
    using OptionPopup::Setup;

protected:
    void OnKept(const Offer& offer) override { Finish(offer.item); }
    void OnSwallowed(const Offer& offer) override { Finish(offer.item); } // that was the choice, too

private:
    void Finish(const std::shared_ptr<ItemScriptable>& picked); // none when there was nothing to pick
};
