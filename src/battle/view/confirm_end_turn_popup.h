// Asks whether the turn shall end although energies are left that could be played.
#pragma once

#include "app/question_popup.h"

class ConfirmEndTurnPopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ConfirmEndTurnPopup)

    static constexpr const char* name = "ConfirmEndTurnPopup"; // of its template, and of "do not ask again"

    Event<bool> OnConfirmed; // true: it shall end

protected:
    void Answered(bool yes) override { OnConfirmed.Raise(yes); }
};
