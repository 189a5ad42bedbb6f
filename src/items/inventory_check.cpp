#include "items/inventory_check.h"

#include "app/audio_system.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"

REFLECTION_TYPE(InventoryCheck, Component, invetoryContainer, inventoryCloseButton, inventoryOpenButton, inventory,
                backpack)

void InventoryCheck::Awake() {
    ClaimInstance(this);
    inventoryCloseButton->OnClick.Add(this, &InventoryCheck::OpenCloseInventory);
    inventoryOpenButton->OnClick.Add(this, &InventoryCheck::OpenCloseInventory);
    invetoryContainer->GetTransform().SetLocalScale(0);
}

void InventoryCheck::Setup(const PlayerState& state) {
    auto* game = GameManager::Instance();
    auto* account = game ? game->CurrentGameState() : nullptr;
    bool shrine = account && account->TownHallUpgrades.isShrineUpgraded();
    auto stats = std::make_shared<const CharacterStats>(state.baseStats);
    inventory->Setup(*state.currentInventory, 3, 2, nullptr, stats, shrine);
    backpack->Setup(*state.currentBackpack, 3, 3, nullptr, stats, shrine);
    for (auto& grid : {inventory, backpack}) grid->SetItemsGrabbeable(false);
}

void InventoryCheck::OpenCloseInventory() {
    constexpr float openScale = 0.86f;
    AudioSystem::TriggerEvent(IsInventoryOpen ? "OnButtonPressed" : "OnInventoryOpened");
    Tween::KillAll(invetoryContainer);
    Tween::Scale(invetoryContainer, IsInventoryOpen ? 0 : openScale, 0.3f).From(IsInventoryOpen ? openScale : 0);
    IsInventoryOpen = !IsInventoryOpen;
}

Object* InventoryCheck::LayerInFront() {
    auto* check = Instance();
    return check && check->IsInventoryOpen ? check->GetObject().Parent() : nullptr;
}
