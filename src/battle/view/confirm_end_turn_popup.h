// Asks whether to end the turn although energies could still be played.
#pragma once

#include "app/base_pop_up.h"

class ConfirmEndTurnPopup : public BasePopUp {
public:
    static constexpr const char* preference = "ConfirmEndTurnPopup"; // 1: never ask
    Event<bool> OnConfirmed;                                         // whether the turn ends
};
