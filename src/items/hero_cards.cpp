#include "items/hero_cards.h"

#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"

REFLECTION_TYPE(HeroCards, Component, mainInventory, backpackInventory, grabbeable, needsShrine)

static bool Shows(const BackpackInventory& grid, const ItemSerializableData& item) {
    auto* card = grid.ItemAt(item.slot);
    return card && card->slotPosition == item.slot && card->itemInfo->ItemID == item.id;
}

static bool ShowsAll(const BackpackInventory& grid, const ItemData& content) {
    return grid.Items().size() == content.itemData.size() &&
           std::all_of(content.itemData.begin(), content.itemData.end(), [&](auto& item) { return Shows(grid, item); });
}

void HeroCards::Awake() {
    for (auto* grid : Grids()) {
        grid->OnItemAdded.Add(this, &HeroCards::OnCardAdded);
        grid->OnItemRemoved.Add(this, &HeroCards::OnCardRemoved);
    }
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &HeroCards::RefreshInventory);
}

void HeroCards::ShowItems(PlayerState& playerState) {
    state = &playerState;
    Show(*mainInventory, *state->currentInventory);
    Show(*backpackInventory, *state->currentBackpack);
}

void HeroCards::Show(BackpackInventory& grid, const ItemData& content) {
    auto* account = needsShrine ? Game().CurrentGameState() : nullptr;
    std::vector<vec2> known;
    for (auto& item : content.itemData)
        if (Shows(grid, item)) known.push_back(item.slot);
    auto size = content.inventoryGridsize;
    grid.Setup(content, size.x, size.y, nullptr, std::make_shared<const CharacterStats>(state->baseStats),
               !needsShrine || (account && account->TownHallUpgrades.isShrineUpgraded()));
    for (auto* card : grid.Items()) Listen(*card);
    for (vec2 slot : known)
        if (auto* view = grid.ItemAt(slot)->GetView()) view->SkipAppearance();
    grid.SetItemsGrabbeable(grabbeable);
}

void HeroCards::RefreshInventory() {
    if (!state) return;
    if (ShowsAll(*mainInventory, *state->currentInventory) && ShowsAll(*backpackInventory, *state->currentBackpack)) {
        auto stats = std::make_shared<const CharacterStats>(state->baseStats);
        for (auto* grid : Grids()) grid->UpdateItemStats(stats);
        return;
    }
    // A card in the player's hand is back in its place.
    auto* management = InventoryManagement::Instance();
    auto* held = management ? management->GrabbedItem() : nullptr;
    if (held && Holds(*held)) {
        management->Hold(nullptr);
        held->GetObject().Destroy();
    }
    ShowItems(*state);
}

void HeroCards::WriteBack() {
    if (!state) return;
    state->currentInventory = mainInventory->data;
    state->currentBackpack = backpackInventory->data;
}

void HeroCards::SaveInventory() {
    WriteBack();
    Game().SavePlayerState();
}

void HeroCards::SetItemsGrabbeable(bool on) {
    grabbeable = on;
    for (auto* grid : Grids()) grid->SetItemsGrabbeable(on);
}

bool HeroCards::Holds(const Item& item) const {
    return item.inventory && (item.inventory == mainInventory || item.inventory == backpackInventory);
}

void HeroCards::Listen(Item& card) {
    auto forward = [this](Event<Item*>& from, const Event<Item*>& to) {
        from.RemoveAllOf(this); // it may have come from the other grid
        from.Add(this, [&to](Item* moved) { to.Raise(moved); });
    };
    forward(card.OnGrabItem, OnGrabItem);
    forward(card.OnDropItem, OnDropItem);
    forward(card.OnItemPreviewOpened, OnItemPreviewOpened);
}

void HeroCards::OnCardAdded(Item* card) {
    WriteBack();
    Listen(*card);
    OnItemMoved.Raise(card);
    SaveInventory();
}
