// Where a dragged item card may go: shows it while the card moves, and does it when it is let go.
#pragma once

#include "core/game_event_system.h"
#include "engine/scenes.h"
#include "engine/ui/pointer.h"

class AbsorbSlot;
class BackpackInventory;
class InventorySlot;
class Item;

// There is one in a scene. Its object is the layer that a card is moved to while it is dragged.
class InventoryManagement : public Component, public Single<InventoryManagement> {
public:
    REFLECTED_TYPE(InventoryManagement)

    static constexpr float SPACING_SIZE = 12; // between two cells

    Event<Item*> OnItemAdded; // dropped into a grid

    // slotPressed: the cell by which the card is held, or Item::NULL_SLOT.
    void ProyectItem(Item& item, vec2 slotPressed);
    void ClearProyection(); // of cells and absorb slots
    // Answers whether the card has a new place; otherwise it belongs where it was.
    bool TryMoveItem(Item& item, const PointerEvent& event, vec2 slotPressed);

    Item* GrabbedItem() const { return grabbedItem.Get(); }
    static bool IsCardHeld() { return Instance() && Instance()->GrabbedItem(); } // by any finger
    void SetGrabbedItem(Item* item);

protected:
    void Awake() override { ClaimInstance(this); }

private:
    void Highlight(BackpackInventory* grid, AbsorbSlot* absorbSlot);

    Ref<Item> grabbedItem;
    Ref<BackpackInventory> currentInventoryProyected; // its cells are painted
    Ref<AbsorbSlot> currentDiscardProyected;          // the card hovers over it
};

// Drop targets besides cells: a shop's counter, and where an offered item is accepted.
class BuySlot : public Component {
public:
    REFLECTED_TYPE(BuySlot)
};
class PickSlot : public Component {
public:
    REFLECTED_TYPE(PickSlot)
};

// Asks the player about one item card: "ConfirmBuyPopup", "ConfirmPickItemPopup", "ConfirmDiscardPopup".
class IItemDialog {
public:
    virtual ~IItemDialog() = default;
    virtual void Setup(Item* item) = 0;
};
