// Several cards, of which the hero may take one.
#pragma once

#include "battle/flow/victory_dialogs.h"
#include "events/item_offer_popup.h"

class PickItemPopup : public ItemOfferPopup, public IPickItemDialog {
public:
    REFLECTED_TYPE(PickItemPopup)

    void Setup(const std::vector<std::shared_ptr<ItemScriptable>>& itemsToPickFrom, PlayerState& state) override;
    using OptionPopup::Setup;

protected:
    void OnKept(const Offer& offer) override { Finish(offer.item); }
    void OnSwallowed(const Offer& offer) override { Finish(offer.item); } // that was the choice, too

private:
    void Finish(const std::shared_ptr<ItemScriptable>& picked); // none when there was nothing to pick
};
