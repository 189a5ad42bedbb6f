/*
 * Decides where a dragged card may land. Below finds the place under a pointer, and OnDrop makes
 * the last check before Drop; both leave the choice to Takes.
 */
#include "items/card_place.h"

#include "app/popup_manager.h"
#include "items/backpack_inventory.h"
#include "items/hero_cards.h"
#include "items/item.h"

REFLECTION(CardPlace, Component)
REFLECTION_TYPE(BuySlot, CardPlace)
REFLECTION_TYPE(PickSlot, CardPlace)

CardPlace* CardPlace::Below(const PointerEvent& event, const Item& card) {
    for (auto* hit : event.hits) {
        // The dragged card is under the finger as well and would hide what lies behind it.
        if (hit->IsBelow(card.GetObject())) continue;
        auto* place = hit->GetInParents<CardPlace>();
        // The first other hit decides alone: a place further behind isn't searched for.
        return place && place->Takes(card) ? place : nullptr;
    }
    return nullptr;
}

void CardPlace::OnDrop(PointerEvent& event) {
    auto* card = event.IsFirst() ? event.dragged->Get<Item>() : nullptr;
    if (card && card->grabbed && card->MayStayInHand() && Takes(*card)) Drop(*card);
}

void CardPlace::AskAbout(Item& card, std::string_view dialog) {
    PopupManager::Instance()->OpenPopup<IItemDialog>(std::string(dialog))->Setup(&card);
}

bool BuySlot::Takes(const Item& card) const { return card.InShop(); }
bool PickSlot::Takes(const Item& card) const {
    return !card.InShop() && card.inventory && !card.inventory->GetObject().GetInParents<HeroCards>();
}
