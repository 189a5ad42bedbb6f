/*
 * Gives the question dialog a type of its own and adds nothing else.
 */
#include "app/confirm_leave_game_popup.h"

REFLECTION_TYPE(ConfirmLeaveGamePopup, QuestionPopup)
