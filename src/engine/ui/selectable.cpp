#include "engine/ui/selectable.h"

REFLECTION(Selectable, Component, interactable)

void Selectable::SetInteractable(bool on) {
    if (interactable == on) return;
    interactable = on;
    Refresh();
}

bool Selectable::IsUsable() const { return interactable && IsActive(); }

void Selectable::OnPointerDown(PointerEvent&) {
    if (!IsUsable()) return;
    pressed = true;
    Refresh();
}

void Selectable::OnPointerUp(PointerEvent&) {
    if (std::exchange(pressed, false)) Refresh();
}

void Selectable::OnDisable() {
    if (std::exchange(pressed, false)) Refresh();
}
