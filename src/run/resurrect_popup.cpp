#include "run/resurrect_popup.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"

REFLECTION_TYPE(ResurrectPopup, BasePopUp, freeResurrectButton, noButton)

void ResurrectPopup::Start() {
    freeResurrectButton->OnClick.Add(this, &ResurrectPopup::AcceptResurrectPressed);
    noButton->OnClick.Add(this, &ResurrectPopup::RestPressed);
}

void ResurrectPopup::Answer(ResurrectResponse response) {
    if (resurrectResponse != ResurrectResponse::NONE) return;
    resurrectResponse = response;
    if (CanvasGroup) CanvasGroup->interactable = false;
}
