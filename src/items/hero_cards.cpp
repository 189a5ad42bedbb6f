/*
 * Binds two item grids to one hero and passes their cards' events on as its own. ShowItems has to
 * come first: until it has set the state, RefreshInventory does nothing, even when the scene's
 * event or OnEnable calls it. Each refresh shares the hero's content with both grids again, and
 * Listen hooks up the cards that they show or receive.
 */
#include "items/hero_cards.h"

#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "items/backpack_inventory.h"

REFLECTION_TYPE(HeroCards, Component, mainInventory, backpackInventory, grabbeable)

void HeroCards::Awake() {
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &HeroCards::RefreshInventory);
}

void HeroCards::ShowItems(PlayerState& playerState) {
    state = &playerState;
    // Each handler is removed before it is added, so a second call doesn't leave it there twice.
    for (auto* grid : Grids()) {
        grid->OnItemShown.RemoveAllOf(this);
        grid->OnItemShown.Add(this, &HeroCards::Listen);
        grid->OnItemAdded.RemoveAllOf(this);
        grid->OnItemAdded.Add(this, &HeroCards::OnCardAdded);
    }
    RefreshInventory();
}

void HeroCards::RefreshInventory() {
    if (!state) return;
    auto stats = StatsOf(*state);
    mainInventory->Share(state->currentInventory, stats);
    backpackInventory->Share(state->currentBackpack, stats);
}

void HeroCards::SaveInventory() { Game().SavePlayerState(); }

void HeroCards::SetItemsGrabbeable(bool on) {
    grabbeable = on;
    for (auto* grid : Grids()) grid->SetItemsGrabbeable(on);
}

bool HeroCards::Holds(const Item& item) const {
    return item.inventory && (item.inventory == mainInventory || item.inventory == backpackInventory);
}

void HeroCards::Listen(Item* card) {
    card->SetGrabbeable(grabbeable);
    auto forward = [this](Event<Item*>& from, const Event<Item*>& to) {
        from.RemoveAllOf(this); // it may have come from the other grid
        // Refers to this component's own event and is registered under this, so that the line
        // above can remove it.
        from.Add(this, [&to](Item* moved) { to.Raise(moved); });
    };
    forward(card->OnGrabItem, OnGrabItem);
    forward(card->OnDropItem, OnDropItem);
    forward(card->OnItemPreviewOpened, OnItemPreviewOpened);
}

void HeroCards::OnCardAdded(Item* card) {
    Listen(card);
    OnItemMoved.Raise(card);
    SaveInventory();
}
