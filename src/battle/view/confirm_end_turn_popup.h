// Asks whether the turn shall end although energies are left that could be played.
#pragma once

#include "app/base_pop_up.h"

class Button;
class Toggle;

class ConfirmEndTurnPopup : public BasePopUp {
public:
    REFLECTED_TYPE(ConfirmEndTurnPopup)

    static constexpr const char* preference = "ConfirmEndTurnPopup"; // 1: the player wants no such question

    Event<bool> OnConfirmed; // true: it shall end

protected:
    void Start() override;

private:
    void ConfirmCallback();
    void DenyCallback();

    Ref<Button> yesButton, noButton;
    Ref<Toggle> toggle; // never ask again
};
