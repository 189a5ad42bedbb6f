/*
 * Slides the panel of the hero's cards in and out on the run map. IsOpen guards both directions,
 * so a repeated call, or one during a drag, changes nothing and raises no event. Opening refreshes
 * the cards before the panel moves and lets them be grabbed; closing forbids it again.
 */
#include "items/map_inventory.h"

#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "items/absorb_slot.h"
#include "items/inventory_management.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(MapInventory, HeroCards, closeButton, discardButton, anim)

void MapInventory::Awake() {
    HeroCards::Awake();
    ClaimInstance(this);
    closeButton->OnClick.Add(this, &MapInventory::CloseInventory);
    SetItemsGrabbeable(false);
    if (auto run = Game().playerState) ShowItems(*run);
}

void MapInventory::OpenInventory() {
    if (IsOpen || InventoryManagement::IsCardHeld()) return;
    RefreshInventory();
    // A close trigger that still waits could shut the panel again.
    anim->ResetTrigger("close");
    anim->SetTrigger("open");
    IsOpen = true;
    SetItemsGrabbeable(true);
    if (auto* game = GameManager::Instance())
        CrashReportContext::TrackActionOpenInventory(game->CurrentPlayerState().get());
    OnInventoryOpen.Raise(true);
}

void MapInventory::CloseInventory() {
    if (!IsOpen || InventoryManagement::IsCardHeld()) return;
    anim->ResetTrigger("open");
    anim->SetTrigger("close");
    IsOpen = false;
    SetItemsGrabbeable(false);
    OnInventoryOpen.Raise(false);
}
