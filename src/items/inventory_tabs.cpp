#include "items/inventory_tabs.h"

#include "core/game_events.h"
#include "core/live_scene.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/under_finger.h"

REFLECTION_TYPE(InventoryBackpackButton, Component, isMainInventory)
REFLECTION_TYPE(InventoryTabs, HeroCards, inventoryButton, backpackButton, turnTime)

void InventoryTabs::Start() {
    inventoryButton->SetInteractable(false);
    backpackInventory->GetObject().Parent()->SetActive(false);
    inventoryButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
    backpackButton->OnClick.Add(this, &InventoryTabs::ChangeInventory);
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener(this, &InventoryTabs::OnItemGrabbed);
}

// A new card is as large in the hand as it will lie in the grid.
void InventoryTabs::OnItemGrabbed(const OnItemGrabbedEvent& event) {
    if (event.Item->inventory) return;
    auto scaleOf = [](Object& object) { return glm::length(vec3(object.GetTransform().Matrix()[0])); };
    auto& grid = (IsMainInventoryShown() ? mainInventory : backpackInventory)->GetObject();
    event.Item->GetTransform().SetLocalScale(scaleOf(grid) / scaleOf(*event.Item->GetObject().Parent()));
}

bool InventoryTabs::IsMainInventoryShown() const { return mainInventory->GetObject().Parent()->IsActive(); }

void InventoryTabs::ChangeInventory() {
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
    auto* tab = UnderFinger<InventoryBackpackButton>();
    currentTime = tab ? currentTime + Clock::deltaTime : 0;
    if (currentTime < turnTime) return;
    currentTime = 0;
    if (tab->isMainInventory != IsMainInventoryShown()) ChangeInventory();
}
