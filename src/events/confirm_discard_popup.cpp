/*
 * Once the player agrees, removes the item from its inventory, or destroys it when it lies in
 * none, and reports that.
 */
#include "events/confirm_discard_popup.h"

#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(ConfirmDiscardPopup, ItemQuestionPopup)

void ConfirmDiscardPopup::Answered(bool yes) {
    // Empty if the item has gone while the question was open; then nothing happens.
    auto* discarded = item.Get();
    if (yes && discarded) {
        if (discarded->inventory) discarded->inventory->RemoveItem(discarded->slotPosition, true);
        else discarded->GetObject().Destroy();
        discarded->OnItemDiscarded.Raise(discarded);
        GameAnalyticsManager::TriggerDiscardItem(*discarded->itemInfo);
    }
}
