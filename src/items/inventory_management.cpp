#include "items/inventory_management.h"

#include "app/popup_manager.h"
#include "engine/ui/canvas.h"
#include "items/absorb_slot.h"
#include "items/backpack_inventory.h"
#include "items/hero_cards.h"
#include "items/inventory_slot.h"

REFLECTION_TYPE(InventoryManagement, Component)
REFLECTION_TYPE(BuySlot, Component)
REFLECTION_TYPE(PickSlot, Component)

// Not where cards are only shown: those of a foe, say, or the hero's own ones a second time.
static bool Takes(const BackpackInventory& grid, const Item& card) {
    if (!grid.TakesCards()) return false;
    auto* view = grid.GetObject().GetInParents<HeroCards>();
    auto* from = card.inventory ? card.inventory->GetObject().GetInParents<HeroCards>() : nullptr;
    return !view || !from || view == from;
}

void InventoryManagement::Highlight(BackpackInventory* grid, AbsorbSlot* absorbSlot) {
    if (currentInventoryProyected && !(currentInventoryProyected == grid)) currentInventoryProyected->ClearProyection();
    currentInventoryProyected = grid;
    if (currentDiscardProyected && !(currentDiscardProyected == absorbSlot))
        currentDiscardProyected->OnHover(nullptr, false);
    currentDiscardProyected = absorbSlot;
}

void InventoryManagement::SetGrabbedItem(Item* item) { grabbedItem = item; }

void InventoryManagement::ClearProyection() { Highlight(nullptr, nullptr); }

void InventoryManagement::ProyectItem(Item& item, vec2 slotPressed) {
    vec2 offset = slotPressed == Item::NULL_SLOT ? vec2(0) : item.slotPosition - slotPressed;
    for (auto& hit : Canvas::Raycast(Input::PointerPosition())) {
        if (auto* absorbSlot = hit.object->GetInParents<AbsorbSlot>()) {
            Highlight(nullptr, absorbSlot);
            absorbSlot->OnHover(&item, true);
            return;
        }
        auto* cell = hit.object->Get<InventorySlot>();
        auto* grid = cell ? cell->GetObject().GetInParents<BackpackInventory>() : nullptr;
        if (!grid || !Takes(*grid, item)) continue;
        // The cell that is held stays under the finger, unless the card would stand out of the grid.
        if (auto* origin = grid->GetInventorySlot(cell->slot + offset)) cell = origin;
        bool fits = grid->CanAddItemAtPos(item, cell->slot, true);
        Highlight(grid, nullptr);
        grid->PaintSlot(item, *cell, fits ? SlotState::Placeable : SlotState::Ocupate);
        return;
    }
    ClearProyection();
}

bool InventoryManagement::TryMoveItem(Item& item, const PointerEvent& event, vec2 slotPressed) {
    ClearProyection();
    if (item.inventory) item.inventory->ClearProyection();
    auto ask = [&](const char* dialog) {
        PopupManager::Instance()->OpenPopup<IItemDialog>(dialog)->Setup(&item);
        return false;
    };
    bool isOffer = item.InShop() && !item.IsArenaItem;
    for (auto* hit : event.hits) {
        if (isOffer) {
            if (hit->GetInParents<BuySlot>()) return ask("ConfirmBuyPopup");
            continue;
        }
        if (hit->GetInParents<PickSlot>()) return ask("ConfirmPickItemPopup");
        auto* cell = item.CanSwapSlots ? hit->Get<InventorySlot>() : nullptr;
        auto* grid = cell ? hit->GetInParents<BackpackInventory>() : nullptr;
        if (grid && Takes(*grid, item)) {
            bool added = grid->TryAddItem(item, cell->slot, slotPressed);
            if (added) OnItemAdded.Raise(&item);
            return added;
        }
        if (hit->GetInParents<AbsorbSlot>()) return ask("ConfirmDiscardPopup");
    }
    return false;
}
