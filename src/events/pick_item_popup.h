// Several cards, of which the hero may take one.
#pragma once

#include "engine/definition.h"
#include "events/item_offer_popup.h"

class PlayerState;

class PickItemPopup : public ItemOfferPopup {
public:
    REFLECTED_TYPE(PickItemPopup)

    Event<Shared<ItemScriptable>> OnItemPicked; // none: the hero has kept nothing

    void Setup(const std::vector<std::shared_ptr<ItemScriptable>>& itemsToPickFrom, PlayerState&);
    using OptionPopup::Setup;

protected:
    void OnKept(const WholeCard& offer) override { Finish(offer.MakeItem()); }
    void OnSwallowed(const WholeCard&) override { Finish(nullptr); } // that was the choice, too

private:
    void Finish(const std::shared_ptr<ItemScriptable>& picked);
};
