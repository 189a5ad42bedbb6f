#include "events/necronomicon_captured_souls_popup.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/inventory_tabs.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(NecronomiconCapturedSoulsPopup, ItemOfferPopup, closeButton)

static auto& Pending() { return GameManager::Instance()->playerState->PendingNecronomiconTrappedSouls; }

void NecronomiconCapturedSoulsPopup::Setup(std::vector<NecronomiconCapturedSoulData>& chosenSoulsData) {
    ChosenSoulsData = &chosenSoulsData;
    std::vector<Offer> shown;
    for (auto& soul : Pending()) shown.push_back({ItemManager::GetClone(soul.ItemID), ToSaveText(soul)});
    ShowOffers(shown);
    closeButton->OnClick.Add(this, &NecronomiconCapturedSoulsPopup::CloseCallback);
    if (offers->Items().empty()) Close();
}

// Two guests may have the same kind of card: what it remembers tells them apart.
NecronomiconCapturedSoulData NecronomiconCapturedSoulsPopup::TakeFromPending(const Offer& offer) {
    NecronomiconCapturedSoulData soul;
    auto found = std::find_if(Pending().begin(), Pending().end(),
                              [&](auto& pending) { return ToSaveText(pending) == offer.metadata; });
    if (found != Pending().end()) {
        soul = *found;
        Pending().erase(found);
    }
    GameManager::Instance()->SavePlayerState();
    return soul;
}

void NecronomiconCapturedSoulsPopup::OnKept(const Offer& offer) {
    ChosenSoulsData->push_back(TakeFromPending(offer));
    if (offers->Items().empty()) Close();
}

void NecronomiconCapturedSoulsPopup::OnSwallowed(const Offer& offer) {
    TakeFromPending(offer);
    constexpr float timeToSwallow = 0.5f;
    if (offers->Items().empty())
        Tween::Wait(this, timeToSwallow).OnComplete(this, &NecronomiconCapturedSoulsPopup::Close);
}

void NecronomiconCapturedSoulsPopup::CloseCallback() {
    auto& management = *InventoryManagement::Instance();
    if (management.GrabbedItem()) return; // with another finger
    closeButton->SetInteractable(false);
    own->Lock();
    offers->SetItemsGrabbeable(false);
    float delay = 0;
    for (auto* card : offers->ItemsByRow()) {
        card->GetObject().SetParent(&management.GetObject());
        Tween::Move(card, vec2(absorbSlot->GetTransform().Position()), 0.7f)
            .Ease(Ease::InBack)
            .Delay(delay)
            .OnComplete(this, [this, card] { ForceAbsorb(*card); });
        delay += 0.2f;
    }
}

void NecronomiconCapturedSoulsPopup::ForceAbsorb(Item& card) {
    offers->RemoveItem(card.slotPosition, true);
    absorbSlot->DropItem(&card);
}

// Who found no place on the table has gone home as well.
void NecronomiconCapturedSoulsPopup::Close() {
    if (IsClosing()) return;
    Pending().clear();
    GameManager::Instance()->SavePlayerState();
    ItemOfferPopup::Close();
}
