/*
 * Shows a card that has no place yet beside the hero's own items until its fate is settled. Either
 * the player moves or discards it, which ends in OnRewardItemMoved, or the close button has
 * ForceAbsorb feed it to the absorb slot. Both ways tell the record to stop waiting for room and
 * then close the popup. SetupItem has to come first, as the rest relies on the item, card and
 * player state it stores.
 */
#include "events/no_space_popup.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/inventory_tabs.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(NoSpacePopup, BasePopUp, own, itemPlaceHolder, absorbSlot, closeButton, title, hint)

void NoSpacePopup::SetupItem(const WholeCard& card, PlayerState& state) {
    waiting = card;
    playerState = &state;
    rewardItem = Item::MakeAlone(card, StatsOf(state), itemPlaceHolder.Get(), true);
    rewardItem->OnItemDiscarded.Add(this, &NoSpacePopup::OnRewardItemMoved);
    rewardItem->OnGrabItem.Add(this, &NoSpacePopup::OnItemGrab);
    rewardItem->OnDropItem.Add(this, &NoSpacePopup::OnItemDrop);

    own->ShowItems(state);
    own->OnGrabItem.Add(this, &NoSpacePopup::OnItemGrab);
    own->OnDropItem.Add(this, &NoSpacePopup::OnItemDrop);
    own->OnItemMoved.Add(this, &NoSpacePopup::OnRewardItemMoved);
    closeButton->OnClick.Add(this, &NoSpacePopup::CloseButtonCallback);
    for (auto& grid : {state.currentInventory, state.currentBackpack})
        grid->OnChanged.Add(this, &NoSpacePopup::TellWhetherItFits);
    TellWhetherItFits(); // after a restart there may be room already
}

void NoSpacePopup::TellWhetherItFits() {
    if (!rewardItem || rewardItem->inventory) return; // it has its place
    // One grid must hold the whole item: free cells spread over two grids don't add up.
    bool fits = std::ranges::any_of(
        own->Grids(), [&](auto* grid) { return grid->data->FirstFreePlace(rewardItem->itemInfo->size).has_value(); });
    LocalizedLabel::Show(*title, {"Popups", fits ? "space_found_title" : "space_title"});
    LocalizedLabel::Show(*hint, {"Popups", fits ? "space_found_text" : "space_text"});
}

void NoSpacePopup::OnRewardItemMoved(Item* item) {
    // This handler also hears of moves in the hero's own grids. Those must not end the wait, so
    // other items are ignored.
    if (!(rewardItem == item)) return;
    playerState->record->StopWaitingForRoom(waiting);
    Game().SavePlayerState();
    Close();
}

// ---- dragging

void NoSpacePopup::OnItemGrab(Item*) {
    // Running tweens are ended first, or a quick grab and drop would leave two of them scaling the
    // slot at once.
    Tween::KillAll(absorbSlot);
    Tween::Scale(absorbSlot, 1.2f, 0.3f);
}

void NoSpacePopup::OnItemDrop(Item*) {
    Tween::KillAll(absorbSlot);
    Tween::Scale(absorbSlot, 1, 0.3f);
}

// ---- closing

void NoSpacePopup::CloseButtonCallback() {
    if (!rewardItem || rewardItem->grabbed) return;
    // Everything is locked before the task starts, because ForceAbsorb waits in between and the
    // item could otherwise be dragged away meanwhile.
    closeButton->SetInteractable(false);
    own->Lock();
    rewardItem->SetGrabbeable(false);
    StartTask(ForceAbsorb());
}

Task<> NoSpacePopup::ForceAbsorb() {
    if (auto* layer = InventoryManagement::Instance()) rewardItem->GetObject().SetParent(&layer->GetObject());
    co_await absorbSlot->PullIn(*rewardItem);
    // Forgotten first: what the slime has swallowed is never offered again.
    playerState->record->StopWaitingForRoom(waiting);
    // The slot gets the item while its object still exists; destroying it has to come after.
    absorbSlot->DropItem(rewardItem.Get());
    rewardItem->GetObject().Destroy();
    co_await Seconds(0.5f);
    Close();
}
