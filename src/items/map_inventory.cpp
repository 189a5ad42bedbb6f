#include "items/map_inventory.h"

#include "app/audio_system.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/item_data.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(MapInventory, Component, mainInventory, backpackInventory, closeButton, discardButton, anim)

static std::shared_ptr<PlayerState> Run() {
    auto* game = GameManager::Instance();
    return game ? game->playerState : nullptr;
}

static bool IsCardDragged() {
    auto* management = InventoryManagement::Instance();
    return management && management->GrabbedItem();
}

void MapInventory::Awake() {
    ClaimInstance(this);
    closeButton->OnClick.Add(this, &MapInventory::CloseInventory);
    discardButton->OnAbsorb.Add(this, &MapInventory::SaveInventory);
    if (auto* management = InventoryManagement::Instance())
        management->OnItemAdded.Add(this, &MapInventory::OnItemMoved);
    Setup();
}

void MapInventory::Setup() {
    auto run = Run();
    if (!run) return;
    std::shared_ptr<const CharacterStats> stats(run, &run->baseStats);
    mainInventory->Setup(*run->currentInventory, 3, 2, nullptr, stats, true);
    backpackInventory->Setup(*run->currentBackpack, 3, 3, nullptr, stats, true);
    for (auto* grid : {mainInventory.Get(), backpackInventory.Get()})
        for (auto* item : grid->Items())
            item->OnGrabItem.Add(this, [this](Item* grabbed) { OnGrabItem.Raise(grabbed); });
}

void MapInventory::OnItemMoved(Item* item) {
    if (item->inventory == mainInventory || item->inventory == backpackInventory) SaveInventory();
}

void MapInventory::SaveInventory() {
    auto run = Run();
    if (!run) return;
    // Saved together, so that no card is ever in both grids or in none.
    run->currentBackpack = backpackInventory->data;
    run->ModificateInventory(mainInventory->data, false);
    if (auto* scene = LiveScene::Current()) scene->GameEventSystem.Dispatch(OnStateModificatedEvent());
}

void MapInventory::OpenInventory() {
    if (IsOpen || IsCardDragged()) return;
    Setup();
    anim->ResetTrigger("close");
    anim->SetTrigger("open");
    IsOpen = true;
    if (auto* game = GameManager::Instance())
        CrashReportContext::TrackActionOpenInventory(game->CurrentPlayerState().get());
    OnInventoryOpen.Raise(true);
}

void MapInventory::CloseInventory() {
    if (!IsOpen || IsCardDragged()) return;
    anim->ResetTrigger("open");
    anim->SetTrigger("close");
    IsOpen = false;
    OnInventoryOpen.Raise(false);
    AudioSystem::TriggerEvent("OnButtonPressed");
}

void MapInventory::RefreshInventory() { Setup(); }
