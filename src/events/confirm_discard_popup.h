// Asks before an item is thrown away.
#pragma once

#include "events/item_question_popup.h"

class ConfirmDiscardPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmDiscardPopup)

protected:
    void Answered(bool yes) override;
};
