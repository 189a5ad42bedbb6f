// What buttons, toggles, sliders ... have in common: whether the player can use them.
#pragma once

#include "engine/ui/pointer.h"

class Selectable : public Component, public Pressable {
public:
    REFLECTED(Selectable)

    void SetInteractable(bool interactable);
    bool IsInteractable() const { return interactable; } // as it was set
    bool IsUsable() const;                               // with its object and the canvas groups above it

    bool IsPressed() const { return pressed; }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

protected:
    void OnDisable() override;
    void Changed() override { Refresh(); }
    virtual void Refresh() {} // shows the state it is in

private:
    bool interactable = true;
    bool pressed = false;
};
