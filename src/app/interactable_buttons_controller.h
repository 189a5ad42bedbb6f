// Disables a set of buttons together, for example while an energy is dragged.
#pragma once

#include "engine/object.h"

class Button;

class InteractableButtonsController : public Component {
public:
    REFLECTED_TYPE(InteractableButtonsController)

    void SetInteractable(bool interactable);

private:
    std::vector<Ref<Button>> buttons;
};
