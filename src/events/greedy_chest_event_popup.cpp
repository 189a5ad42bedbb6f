// An event where the hero can sell cards before deciding anything.
#include "core/player_state.h"
#include "core/purse.h"
#include "engine/ui/label.h"
#include "events/event_popup.h"
#include "events/event_run.h"
#include "events/item_question_popup.h"
#include "items/backpack_inventory.h"
#include "items/inventory_tabs.h"
#include "items/item_scriptable.h"
#include "items/under_finger.h"

namespace {

// Where the cards are dropped.
class SellSlot : public Component {
    REFLECT_TYPE(SellSlot, Component)
};

class GreedyChestEventPopup : public EventPopup {
    REFLECT_TYPE(GreedyChestEventPopup, EventPopup, own, PlaceItemLabel)

    bool Prepare(MapEventAsset&) override {
        own->ShowItems(Hero());
        own->OnGrabItem.Add(this, &GreedyChestEventPopup::OnGrabItem);
        own->OnDropItem.Add(this, &GreedyChestEventPopup::OnItemDropped);
        return true;
    }

    void OnGrabItem(Item* item) { PlaceItemLabel->text = std::to_string(item->itemInfo->goldCost()); }

    void OnItemDropped(Item* item) {
        PlaceItemLabel->text = "0";
        if (!UnderFinger<SellSlot>()) return;
        auto* question = PopupManager::Instance()->OpenPopup<ConfirmSellItemPopup>("ConfirmSellItemPopup");
        question->Setup(item, item->itemInfo->goldCost());
        question->OnConfirmedClicked.Add(this, [this, card = Ref<Item>(item)] { Sell(card); });
    }

    void Sell(Ref<Item> card) {
        if (!card) return;
        Purse::OfRun().Earn({float(card->itemInfo->goldCost())});
        card->inventory->RemoveItem(card->slotPosition, true);
        EventRun::Save();
    }

    Ref<InventoryTabs> own;
    Ref<Label> PlaceItemLabel; // the price of the card in the player's hand
};

} // namespace
