/*
 * Lets the player sell a card by dropping it on a counter, which shows the price while the card is
 * held. The base class turns the scene's grab, release and item info events into calls of
 * ShowValue, with the card or with null. A drop only opens a question; its confirmation leads to
 * Sell, which pays, removes the card and then saves the run.
 */
#include "events/sell_slot.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "app/popup_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/purse.h"
#include "engine/ui/label.h"
#include "events/item_question_popup.h"
#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"

REFLECTION(CardCounter, CardPlace, valueLabel)
REFLECTION_TYPE(SellSlot, CardCounter)

void CardCounter::Awake() {
    ShowValue(nullptr);
    auto* scene = LiveScene::Current();
    if (!scene) return;
    scene->GameEventSystem.AddEventListener(this, &CardCounter::OnItemGrabbed);
    scene->GameEventSystem.AddEventListener<OnItemReleasedEvent>(this, &CardCounter::OnItemReleased);
    scene->GameEventSystem.AddEventListener<OnItemInfoOpenEvent>(this, &CardCounter::OnItemReleased);
}

bool CardCounter::Takes(const Item& card) const { return card.inventory && !card.InShop(); }

void CardCounter::OnItemGrabbed(const OnItemGrabbedEvent& event) {
    // The qualified name bypasses the virtual call, so a stricter Takes in a derived class doesn't
    // hide the price.
    if (CardCounter::Takes(*event.Item)) ShowValue(event.Item); // also one that this counter refuses
}

// What a hero is given has no price, or it would pay to fall right behind such a trunk, again and again.
int SellSlot::Value(const Item& card) const {
    return card.persistanData().isStartingCard ? 0 : card.itemInfo->goldCost();
}

void SellSlot::ShowValue(const Item* held) { valueLabel->text = held ? std::to_string(Value(*held)) : "?"; }

void SellSlot::Drop(Item& card) {
    if (Value(card) == 0) return Hint::Say(GetObject(), {"Events", "event_sell_starting_card"});
    auto* question = PopupManager::Instance()->OpenPopup<ItemQuestionPopup>("ConfirmSellItemPopup");
    question->Setup(&card);
    question->ShowGold("+" + std::to_string(Value(card)));
    // The card is kept as a Ref, not as a bare reference, so that Sell can test whether it is
    // still there when the answer comes.
    question->OnConfirmedClicked.Add(this, [this, sold = Ref<Item>(&card)] { Sell(sold); });
}

void SellSlot::Sell(const Ref<Item>& card) {
    if (!card) return;
    Purse::OfRun().Earn({float(Value(*card))});
    AudioSystem::TriggerEvent("OnBuyItem");
    card->inventory->RemoveItem(card->slotPosition, true);
    Game().SavePlayerState();
}
