#include "items/inventory_tabs.h"

#include "core/player_state.h"
#include "engine/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"

REFLECTION_TYPE(InventoryBackpackButton, Component, isMainInventory)
REFLECTION_TYPE(InventoryTabs, Component, inventory, backpack, inventoryButton, backpackButton, turnTime)

void InventoryTabs::Start() {
    inventoryButton->SetInteractable(false);
    backpack->GetObject().Parent()->SetActive(false);
    inventoryButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
    backpackButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
}

void InventoryTabs::ShowItems(const PlayerState& playerState) {
    auto stats = std::make_shared<const CharacterStats>(playerState.baseStats);
    inventory->Setup(*playerState.currentInventory, 3, 2, nullptr, stats, true);
    backpack->Setup(*playerState.currentBackpack, 3, 3, nullptr, stats, true);
}

void InventoryTabs::ChangeInventory() {
    bool toBackpack = !backpack->GetObject().IsActiveInTree();
    inventoryButton->SetInteractable(toBackpack);
    backpackButton->SetInteractable(!toBackpack);
    inventory->GetObject().Parent()->SetActive(!toBackpack);
    backpack->GetObject().Parent()->SetActive(toBackpack);
}

void InventoryTabs::Lock() {
    for (auto& button : {inventoryButton, backpackButton}) button->SetInteractable(false);
    for (auto& grid : {inventory, backpack}) grid->SetItemsGrabbeable(false);
}

bool InventoryTabs::IsCardHeld() const {
    auto* management = InventoryManagement::Instance();
    return management && management->GrabbedItem();
}

void InventoryTabs::Update() {
    if (!IsCardHeld()) return;
    InventoryBackpackButton* tab = nullptr;
    for (auto& hit : Canvas::Raycast(Input::PointerPosition()))
        if (!tab) tab = hit.object->GetInParents<InventoryBackpackButton>();
    currentTime = tab ? currentTime + Clock::deltaTime : 0;
    if (currentTime < turnTime) return;
    currentTime = 0;
    auto& wanted = tab->isMainInventory ? inventory : backpack;
    if (!wanted->GetObject().IsActiveInTree()) ChangeInventory();
}
