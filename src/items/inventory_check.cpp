/*
 * Opens and closes a panel by scaling it between 0 and 0.86. Both buttons call the same toggle,
 * and IsInventoryOpen tells which way it goes.
 */
#include "items/inventory_check.h"

#include "app/audio_system.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(InventoryCheck, HeroCards, invetoryContainer, inventoryCloseButton, inventoryOpenButton)

void InventoryCheck::Awake() {
    HeroCards::Awake();
    ClaimInstance(this);
    inventoryCloseButton->OnClick.Add(this, &InventoryCheck::OpenCloseInventory);
    inventoryOpenButton->OnClick.Add(this, &InventoryCheck::OpenCloseInventory);
    invetoryContainer->GetTransform().SetLocalScale(0);
}

void InventoryCheck::OpenCloseInventory() {
    constexpr float openScale = 0.86f;
    AudioSystem::TriggerEvent(IsInventoryOpen ? "OnButtonPressed" : "OnInventoryOpened");
    // A tween that is still running would go on changing the same scale.
    Tween::KillAll(invetoryContainer);
    Tween::Scale(invetoryContainer, IsInventoryOpen ? 0 : openScale, 0.3f).From(IsInventoryOpen ? openScale : 0);
    // Turned over last: the sound and both scales above depend on the old value.
    IsInventoryOpen = !IsInventoryOpen;
}

Object* InventoryCheck::LayerInFront() {
    auto* check = Instance();
    return check && check->IsInventoryOpen ? check->GetObject().Parent() : nullptr;
}
