// Asks whether the player really wants to leave: a run or a fight for the city, the city for the title.
#pragma once

#include "app/base_pop_up.h"

class Button;

class ReturnToMenuPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ReturnToMenuPopup)

    Event<ReturnToMenuPopup*> OnCancel, OnConfirm;

protected:
    void Start() override;

private:
    void ReturnToMenu();
    void Cancel();
    void LeaveScene();

    Ref<Button> ReturnButton, cancelButton;
};
