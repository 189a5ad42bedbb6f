// Asks before the game ends.
#pragma once

#include "app/question_popup.h"

class ConfirmLeaveGamePopup : public QuestionPopup {
public:
    REFLECTED_TYPE(ConfirmLeaveGamePopup)
};
