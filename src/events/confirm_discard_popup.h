// Asks before an item is thrown away.
#pragma once

#include "events/item_question_popup.h"

class ConfirmDiscardPopup : public ItemQuestionPopup {
public:
    REFLECTED_TYPE(ConfirmDiscardPopup)

    Event<Item*, bool> OnConfirmDiscard; // the card, which is gone after this frame if it was confirmed

protected:
    void Answered(bool yes) override;
};
