#include "app/interactable_buttons_controller.h"

#include "engine/ui/button.h"
#include "engine/ui/graphic.h"

REFLECTION_TYPE(InteractableButtonsController, Component, buttons)

void InteractableButtonsController::SetInteractable(bool interactable) {
    // They keep their looks: all of them would blink at every energy.
    for (auto& button : buttons)
        if (auto* picture = button ? button->Get<Graphic>() : nullptr) picture->raycastTarget = interactable;
}
