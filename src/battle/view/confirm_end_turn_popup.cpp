/*
 * Registers the popup with reflection, as a kind of QuestionPopup.
 */
#include "battle/view/confirm_end_turn_popup.h"

REFLECTION_TYPE(ConfirmEndTurnPopup, QuestionPopup)
