// Dialogs about life and death of a run, as its rules see them. The popups derive from these beside
// BasePopUp; where there is nothing to show them on, the rules go on without.
#pragma once

#include "engine/task.h"

enum class ResurrectResponse { NONE, YES, NO, ADS_FAIL };

// "ResurrectPopup"
class IResurrectDialog {
public:
    virtual ~IResurrectDialog() = default;
    virtual ResurrectResponse Response() const = 0; // NONE until the player has chosen
};
// Opens the dialog, waits for the player and closes it. NO where there is no dialog.
Task<ResurrectResponse> WaitForResurrectResponse();
