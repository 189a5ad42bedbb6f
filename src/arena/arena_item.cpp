/*
 * Shows one shop offer as a draggable card with a price and a lock. SetupItem makes the card and
 * listens to it: grabbing it lifts the lock, and dropping it into an inventory reports a purchase.
 * Taking the gold is left to whoever listens to OnItemPurchase.
 */
#include "arena/arena_item.h"

#include "app/hint.h"
#include "core/character_stats.h"
#include "core/current_run.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(ArenaItem, Component, itemContainer, lockedIconBtn, unlockedIconBtn, priceLabel, ribbonImg,
                canPurchaseColor, canNotPurchaseColor)

void ArenaItem::Awake() {
    lockedIconBtn->OnClick.Add(this, [this] { FreezeItem(false); });
    unlockedIconBtn->OnClick.Add(this, [this] {
        FreezeItem(true);
        Hint::Say(lockedIconBtn->GetObject(), {"Arena", "arena_freeze"});
    });
}

void ArenaItem::SetupItem(const ArenaShop::Offer& offer) {
    auto* card = Item::MakeAlone(offer.Card(), StatsOf(Hero()), itemContainer.Get(), true);
    currentItemInstance = card;

    auto& rect = *card->GetObject().GetRect(); // at the left of its place
    rect.SetAnchors({0, 0.5f}, {0, 0.5f});
    // Half the scaled width: a card 100 wide at scale 0.5 is put at x = 25.
    rect.SetAnchoredPosition({card->Size().x / 2 * rect.LocalScale().x, 0});
    card->OnGrabItem.Add(this, &ArenaItem::OnItemGrabbed);
    card->OnDropItem.Add(this, &ArenaItem::OnItemDropped);
    // An offer that comes in frozen differs from the initial state, so this also raises
    // OnLockStateRefreshed; listeners must be ready for it during setup.
    FreezeItem(offer.isFrozen);
    UpdateView();
}

void ArenaItem::UpdateView() {
    auto& card = *currentItemInstance;
    int price = ArenaShop::Offer{card.itemInfo}.Price();
    card.SetPrice(price);
    card.GetView()->HidePrice(); // it stands below the lock
    priceLabel->text = std::to_string(price);
    ribbonImg->color = card.CanBePurchase() ? canPurchaseColor : canNotPurchaseColor;
    card.WorkOutFor(StatsOf(Hero()));
}

void ArenaItem::FreezeItem(bool locked) {
    lockedIconBtn->GetObject().SetActive(locked);
    unlockedIconBtn->GetObject().SetActive(!locked);
    // The buttons are set before this test, so a first call with false still shows the right one,
    // without animation or event.
    if (std::exchange(isLocked, locked) == locked) return;
    auto& shown = locked ? lockedIconBtn : unlockedIconBtn;
    // Ends a running punch first, lest quick clicks start the next one from a half-way scale.
    Tween::CompleteAll(shown);
    Tween::PunchScale(shown, 0.2f, 0.2f);
    OnLockStateRefreshed.Raise();
}

void ArenaItem::OnItemDropped(Item* card) {
    if (!card->inventory) return; // back in its place
    // The card now belongs to the hero; with the handlers left on, moving it about later would
    // count as another purchase.
    card->OnGrabItem.RemoveAllOf(this);
    card->OnDropItem.RemoveAllOf(this);
    card->SetPrice(std::nullopt);
    OnItemPurchase.Raise(this);
}

void ArenaItem::Close() {
    currentItemInstance->SetGrabbeable(false);
    for (auto& button : {lockedIconBtn, unlockedIconBtn}) button->SetInteractable(false);
}
