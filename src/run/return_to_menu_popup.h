// Asks before leaving: from a run or a battle to the city, from the city to the title.
#pragma once

#include "app/question_popup.h"

class ReturnToMenuPopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ReturnToMenuPopup)

    Event<ReturnToMenuPopup*> OnConfirm;
    Event<ReturnToMenuPopup*> OnCancel; // nobody listens yet

protected:
    void Start() override;
    void Answered(bool yes) override;
};
