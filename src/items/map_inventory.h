// The hero's items on the run map: a panel that slides in with what fights, what is carried along, and a
// slot that turns the rest into strength.
#pragma once

#include "engine/scenes.h"
#include "items/hero_cards.h"

class AbsorbSlot;
class Animator;
class Button;

class MapInventory : public HeroCards, public Single<MapInventory> {
public:
    REFLECTED_TYPE(MapInventory)

    Event<bool> OnInventoryOpen; // opened, or closed

    bool IsOpen = false;
    Ref<Button> closeButton;
    Ref<AbsorbSlot> discardButton;

    // Neither does anything while a card is dragged.
    void OpenInventory();
    void CloseInventory();

protected:
    void Awake() override;

private:
    Ref<Animator> anim;
};
