/*
 * Offers the run's pending souls as cards and hands the kept ones to the list that the opener gave
 * to Setup, which must outlive the popup. Kept and swallowed cards both go through
 * TakeFromPending, which takes the soul out of the run and saves. The popup closes once no card is
 * on offer, and Close drops whatever is still pending.
 */
#include "events/necronomicon_captured_souls_popup.h"

#include "core/current_run.h"
#include "engine/ui/button.h"
#include "items/inventory_management.h"

REFLECTION_TYPE(NecronomiconCapturedSoulsPopup, ItemOfferPopup, closeButton)

static auto& Pending() { return Hero().PendingNecronomiconTrappedSouls; }

void NecronomiconCapturedSoulsPopup::Setup(std::vector<NecronomiconCapturedSoulData>& chosenSoulsData) {
    ChosenSoulsData = &chosenSoulsData;
    std::vector<WholeCard> shown;
    // The saved text doubles as the key by which TakeFromPending finds the soul again.
    for (auto& soul : Pending()) shown.push_back({.id = soul.ItemID, .metadata = ToSaveText(soul)});
    ShowOffers(shown);
    closeButton->OnClick.Add(this, &NecronomiconCapturedSoulsPopup::CloseCallback);
    if (OfferedCards().empty()) Close();
}

// Two guests may have the same kind of card: what it remembers tells them apart.
NecronomiconCapturedSoulData NecronomiconCapturedSoulsPopup::TakeFromPending(const WholeCard& offer) {
    NecronomiconCapturedSoulData soul;
    auto found = std::find_if(Pending().begin(), Pending().end(),
                              [&](auto& pending) { return ToSaveText(pending) == offer.metadata; });
    if (found != Pending().end()) {
        soul = *found;
        Pending().erase(found);
    }
    Game().SavePlayerState();
    return soul;
}

void NecronomiconCapturedSoulsPopup::OnKept(const WholeCard& offer) {
    ChosenSoulsData->push_back(TakeFromPending(offer));
    if (OfferedCards().empty()) Close();
}

void NecronomiconCapturedSoulsPopup::OnSwallowed(const WholeCard& offer) {
    TakeFromPending(offer);
    // Once CloseCallback has set isDone, the closing is left to SwallowAndClose, so only a card
    // swallowed before that leads to CloseSoon.
    if (!isDone && OfferedCards().empty()) CloseSoon();
}

void NecronomiconCapturedSoulsPopup::CloseCallback() {
    if (isDone || InventoryManagement::IsCardHeld()) return; // with another finger
    isDone = true;
    closeButton->SetInteractable(false);
    SwallowAndClose(OfferedCards());
}

// Who found no place on the table has gone home as well.
void NecronomiconCapturedSoulsPopup::Close() {
    // The check stands before the clearing, so a repeated call neither clears nor saves again.
    if (IsClosing()) return;
    Pending().clear();
    Game().SavePlayerState();
    ItemOfferPopup::Close();
}
