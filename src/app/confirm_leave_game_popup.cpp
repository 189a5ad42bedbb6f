#include "app/confirm_leave_game_popup.h"

#include "engine/ui/button.h"

REFLECTION_TYPE(ConfirmLeaveGamePopup, BasePopUp, confirm, cancel)

void ConfirmLeaveGamePopup::Start() {
    auto answers = [this](Button& button, Event<>& answer) {
        button.OnClick.Add(this, [this, &answer] {
            answer.Raise();
            Close();
        });
    };
    answers(*confirm, OnConfirmedClicked);
    answers(*cancel, OnCancelClicked);
}
