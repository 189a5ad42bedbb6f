// Asks before the game ends.
#pragma once

#include "app/base_pop_up.h"

class Button;

class ConfirmLeaveGamePopup : public BasePopUp {
public:
    REFLECTED_TYPE(ConfirmLeaveGamePopup)

    Event<> OnConfirmedClicked, OnCancelClicked; // the dialog closes after them

protected:
    void Start() override;

private:
    Ref<Button> confirm, cancel;
};
