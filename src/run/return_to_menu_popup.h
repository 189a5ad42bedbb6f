// Asks whether the player really wants to leave: a run or a fight for the city, the city for the title.
#pragma once

#include "app/question_popup.h"

class ReturnToMenuPopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ReturnToMenuPopup)

    Event<ReturnToMenuPopup*> OnCancel, OnConfirm;

protected:
    void Start() override;
    void Answered(bool yes) override;
};
