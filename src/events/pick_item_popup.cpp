/*
 * Offers several items and ends with the first choice: a kept card reaches Finish as the picked
 * item, a swallowed one as null. Finish clears the run's pending options and saves before it
 * raises OnItemPicked, so listeners already find the choice settled.
 */
#include "events/pick_item_popup.h"

#include "core/current_run.h"
#include "events/event_run.h"
#include "items/backpack_inventory.h"
#include "items/inventory_tabs.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(PickItemPopup, ItemOfferPopup)

void PickItemPopup::Setup(const std::vector<std::shared_ptr<ItemScriptable>>& itemsToPickFrom, PlayerState&) {
    std::vector<WholeCard> shown;
    for (auto& item : itemsToPickFrom)
        if (item) shown.push_back({item->ItemID});
    ShowOffers(shown);
    if (offers->Items().empty()) return Finish(nullptr); // nobody could ever leave it
    for (auto* card : offers->Items()) EventRun::Acknowledge(*card->itemInfo, true);
    EventRun::Save();
}

void PickItemPopup::Finish(const std::shared_ptr<ItemScriptable>& picked) {
    // Locked first, so that no second card can be moved while the first is dealt with.
    offers->SetItemsGrabbeable(false);
    own->Lock();
    Hero().PendingBattleRewardsPickItemOptions.clear();
    Game().SavePlayerState();
    OnItemPicked.Raise(picked);
    Close();
}
