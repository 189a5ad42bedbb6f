// The hero's items on the run map: a panel that slides in with what fights, what is carried along, and a
// slot that turns the rest into strength.
#pragma once

#include "engine/scenes.h"

class AbsorbSlot;
class Animator;
class BackpackInventory;
class Button;
class Item;
class PlayerState;

// What the player rearranges is the run's at once, and the panel reads the run anew whenever it opens:
// while it is closed, items may come and go without it.
class MapInventory : public Component, public Single<MapInventory> {
public:
    REFLECTED_TYPE(MapInventory)

    Event<bool> OnInventoryOpen; // opened, or closed
    Event<Item*> OnGrabItem;     // the player starts to drag a card

    bool IsOpen = false;
    Ref<BackpackInventory> mainInventory, backpackInventory;
    Ref<Button> closeButton;
    Ref<AbsorbSlot> discardButton;

    // Neither does anything while a card is dragged.
    void OpenInventory();
    void CloseInventory();
    void RefreshInventory(); // from the run
    void SaveInventory();    // into the run

protected:
    void Awake() override;

private:
    void Setup();
    void OnItemMoved(Item* item);

    Ref<Animator> anim;
};
