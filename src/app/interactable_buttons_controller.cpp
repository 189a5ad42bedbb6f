#include "app/interactable_buttons_controller.h"

#include "engine/ui/button.h"

REFLECTION_TYPE(InteractableButtonsController, Component, buttons)

void InteractableButtonsController::SetInteractable(bool interactable) {
    for (auto& button : buttons)
        if (button) button->SetInteractable(interactable);
}
