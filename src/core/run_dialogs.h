// Interface of the ResurrectPopup, so that the rules can open it without including run/. Without a PopupManager they go
// on as if the answer were no.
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
float HPAfterRising(float maxHP); // what a YES gives back
