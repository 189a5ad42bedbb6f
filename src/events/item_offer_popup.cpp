/*
 * Lays out the offered cards in a grid of their own and finds out what becomes of each one the
 * player takes away. A card leaving the grid is first remembered in removed; the event that
 * follows, a move, a pick or an absorption, passes it on through Tell to OnKept or OnSwallowed.
 * The grid and the dialog are scaled to the cells in use. SwallowAndClose sends cards to the slime
 * by the same path.
 */
#include "events/item_offer_popup.h"

#include "core/current_run.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/inventory_slot.h"
#include "items/inventory_tabs.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(ItemOfferPopup, OptionPopup, offers, own, absorbSlot)

static constexpr ivec2 offerSize{3, 7};

void ItemOfferPopup::ShowOffers(const std::vector<WholeCard>& shown) {
    auto& run = Hero();
    auto content = ItemData::CreateInstance(offerSize, {});
    for (auto& offer : shown) {
        auto item = offer.MakeItem();
        // Places are given out in the order of the list, so when room runs short the later cards
        // are left out.
        auto place = item ? content->FirstFreePlace(item->size) : std::nullopt;
        if (place) content->AddItem(ItemSerializableData::Create(*place, offer.id), offer.MakeState());
    }
    offers->Setup(*content, nullptr, StatsOf(run), true);
    offers->ForcedItemsDisallowDeposit = true;
    for (auto* card : offers->Items()) {
        card->CanSwapItems = false;
        card->OnItemPicked.Add(this, [this](Item*) { Tell(&ItemOfferPopup::OnKept); });
    }
    HideFreeCells();
    FitOffers();
    // Further calls replace the offers only; the hero's cards and the listeners are set up once.
    if (std::exchange(listens, true)) return;
    own->ShowItems(run);
    Listen();
}

std::vector<Item*> ItemOfferPopup::OfferedCards() const { return offers->ItemsByRow(); }

void ItemOfferPopup::Listen() {
    offers->OnItemRemoved.Add(this, &ItemOfferPopup::OnOfferRemoved);
    // Also raised when the hero's own cards are moved. Then removed is empty and Tell does
    // nothing.
    own->OnItemMoved.Add(this, [this](Item* card) {
        card->CanSwapItems = true; // it is the hero's now
        Tell(&ItemOfferPopup::OnKept);
    });
    absorbSlot->OnAbsorb.Add(this, [this] { Tell(&ItemOfferPopup::OnSwallowed); });
}

// In the middle, as large as there is room for the cells in use. Room that they leave is taken from the dialog.
void ItemOfferPopup::FitOffers() {
    constexpr float largest = 0.62f; // cards needn't be larger to be read
    // Starts at one cell, so that without cards the divisions below don't meet a size of zero.
    vec2 used(1);
    for (auto* card : offers->Items()) used = glm::max(used, card->slotPosition + vec2(card->itemInfo->size));
    auto& rect = *offers->GetObject().GetRect();
    auto& panel = *GetObject().FindBelow("Panel")->GetRect();
    vec2 place = offers->GetObject().Parent()->GetRect()->Size();
    // Measured on the first call only, because the panel's height is changed below and later calls
    // must start from the original one.
    if (room == 0) room = place.y, panelHeight = panel.Size().y;
    vec2 share = used / vec2(offerSize), size = rect.Size() * share;
    // If the cards in use measure 200 by 300, with 400 of width and 240 of height to fill, the
    // candidates are 2, 0.8 and 0.62. At 0.62 they are 186 high, and the panel shrinks by 54.
    float scale = std::min({place.x / size.x, room / size.y, largest});
    // The middle of the columns in use, at the top: with two of three columns the pivot is at a
    // third of the grid's width.
    rect.SetPivot(vec2(share.x / 2, 1));
    rect.SetLocalScale(scale);
    panel.SetHeight(panelHeight - room + size.y * scale);
}

// Nothing can be put there. They keep their places in the layout, or the others would slide away below their cards.
void ItemOfferPopup::HideFreeCells() {
    for (auto* cell : offers->GetObject().GetAllInChildren<InventorySlot>(true))
        cell->Need<Image>().SetEnabled(cell->ocupate);
}

void ItemOfferPopup::OnOfferRemoved(Item* card) {
    removed = card->Whole();
    HideFreeCells();
}

void ItemOfferPopup::Tell(void (ItemOfferPopup::*what)(const WholeCard&)) {
    // Emptied as it is read, so one removal is reported once, even if several events follow it.
    if (auto offer = std::exchange(removed, std::nullopt)) (this->*what)(*offer);
}

void ItemOfferPopup::SwallowAndClose(const std::vector<Item*>& cards) {
    own->Lock();
    offers->SetItemsGrabbeable(false);
    if (cards.empty()) return Close();
    auto& layer = InventoryManagement::Instance()->GetObject();
    float delay = 0;
    for (auto* card : cards) {
        card->GetObject().SetParent(&layer);
        absorbSlot->PullIn(*card, delay).OnComplete(this, [this, card, isLast = card == cards.back()] {
            // Removal has to come before DropItem: it fills removed, which the listener of
            // OnAbsorb needs to know which card was swallowed.
            offers->RemoveItem(card->slotPosition, true);
            absorbSlot->DropItem(card);
            if (isLast) CloseSoon();
        });
        // The cards set off one after another: three of them at 0, 0.2 and 0.4.
        delay += 0.2f;
    }
}

void ItemOfferPopup::CloseSoon() {
    // Locked here too, since this can be called without SwallowAndClose.
    own->Lock();
    Tween::Wait(this, 0.5f).OnComplete(this, &ItemOfferPopup::Close);
}
