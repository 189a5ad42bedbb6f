/*
 * Shows one of two grids at a time by switching their parent objects on and off; the button of the
 * open tab is the one that can't be pressed. Update turns the tabs as well, when a held card has
 * stayed over the closed one for turnTime.
 */
#include "items/inventory_tabs.h"

#include "engine/input.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"

REFLECTION_TYPE(InventoryBackpackButton, Component, isMainInventory)
REFLECTION_TYPE(InventoryTabs, HeroCards, inventoryButton, backpackButton, turnTime)

void InventoryTabs::Start() {
    inventoryButton->SetInteractable(false);
    backpackInventory->GetObject().Parent()->SetActive(false);
    inventoryButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
    backpackButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
}

bool InventoryTabs::IsMainInventoryShown() const { return mainInventory->GetObject().Parent()->IsActive(); }

void InventoryTabs::ChangeInventory() {
    // The shown grid decides, not the pressed button: each call turns to the other tab.
    bool toBackpack = IsMainInventoryShown();
    inventoryButton->SetInteractable(toBackpack);
    backpackButton->SetInteractable(!toBackpack);
    mainInventory->GetObject().Parent()->SetActive(!toBackpack);
    backpackInventory->GetObject().Parent()->SetActive(toBackpack);
}

void InventoryTabs::Lock() {
    auto* group = GetObject().Get<CanvasGroup>();
    (group ? *group : GetObject().Add<CanvasGroup>()).interactable = false; // the tabs keep their looks
    SetItemsGrabbeable(false);
}

void InventoryTabs::Update() {
    if (!InventoryManagement::IsCardHeld()) return;
    InventoryBackpackButton* tab = nullptr;
    for (auto& hit : Canvas::Raycast(Input::PointerPosition()))
        if (!tab) tab = hit.object->GetInParents<InventoryBackpackButton>();
    currentTime = tab ? currentTime + Clock::deltaTime : 0;
    // Without a tab the time is 0, so as long as turnTime is above 0, tab can't be null below.
    if (currentTime < turnTime) return;
    currentTime = 0;
    if (tab->isMainInventory != IsMainInventoryShown()) ChangeInventory();
}
