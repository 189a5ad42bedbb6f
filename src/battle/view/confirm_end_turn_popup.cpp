#include "battle/view/confirm_end_turn_popup.h"

#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"

REFLECTION_TYPE(ConfirmEndTurnPopup, BasePopUp, yesButton, noButton, toggle)

void ConfirmEndTurnPopup::Start() {
    yesButton->OnClick.Add(this, &ConfirmEndTurnPopup::ConfirmCallback);
    noButton->OnClick.Add(this, &ConfirmEndTurnPopup::DenyCallback);
}

void ConfirmEndTurnPopup::ConfirmCallback() {
    if (toggle->IsOn()) Preferences::SetInt(preference, 1);
    OnConfirmed.Raise(true);
    Close();
}

void ConfirmEndTurnPopup::DenyCallback() {
    OnConfirmed.Raise(false);
    Close();
}
