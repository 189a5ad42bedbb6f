/*
 * Lays one of the hero's cards out beside a preview of its upgrade and exchanges it on request.
 * Select is where the choice changes: it replaces the preview, switches the hint and raises
 * OnChanged. Show has to come first, since previews need the stats of playerState.
 */
#include "events/anvil.h"

#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "items/backpack_inventory.h"
#include "items/inventory_tabs.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(Anvil, CardPlace, own, itemPlaceHolder, PlaceItemLabel, localizedGrabAnItem, localizedPlaceToUpgrade,
                localizedNoUpgrade)

void Anvil::Show(PlayerState& run) {
    playerState = &run;
    own->ShowItems(run);
    own->OnGrabItem.Add(this, &Anvil::OnGrabItem);
    own->OnDropItem.Add(this, &Anvil::OnDropItem);
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &Anvil::Clear);
    Clear();
}

Shared<ItemScriptable> Anvil::Better() const { return selectedItem ? selectedItem->itemInfo->Upgrade : nullptr; }

LocalizedText Anvil::WhyNot() const { return Better() ? LocalizedText() : localizedGrabAnItem; }

void Anvil::OnGrabItem(Item* item) {
    // Comes first because it writes the hint to grab a card, which the next line replaces.
    Clear();
    LocalizedLabel::Show(*PlaceItemLabel, item->itemInfo->Upgrade ? localizedPlaceToUpgrade : localizedNoUpgrade);
}

void Anvil::OnDropItem(Item*) {
    if (!selectedItem) Clear(); // it was put elsewhere
}

// Cards without an upgrade are turned away here, so Better finds something for a card that was
// dropped.
bool Anvil::Takes(const Item& card) const { return own->Holds(card) && card.itemInfo->Upgrade; }

void Anvil::Select(Item* item) {
    selectedItem = item;
    // The preview is an object of its own, apart from the inventory, and has to go before another
    // takes its place.
    if (itemUpgrade) itemUpgrade->GetObject().Destroy();
    itemUpgrade = nullptr;
    PlaceItemLabel->GetObject().SetActive(!item);
    if (item)
        itemUpgrade = Item::MakeAlone(item->Whole().Upgraded(), StatsOf(*playerState), itemPlaceHolder.Get(), false);
    else LocalizedLabel::Show(*PlaceItemLabel, localizedGrabAnItem);
    OnChanged.Raise();
}

Shared<ItemScriptable> Anvil::Upgrade() {
    // Fetched before the exchange, as a change of the run clears selectedItem and Better would
    // then give nothing.
    auto better = Better();
    if (!better) return nullptr;
    playerState->UpgradeItem(*selectedItem->inventory->data, selectedItem->slotPosition,
                             PlayerState::UpgradeGoes::ToFirstFreePlace);
    // Listeners of the quest event find the anvil empty.
    Clear();
    QuestEvents::Instance()->OnItemUpgraded.Raise();
    return better;
}
