#include "run/resurrect_popup.h"

#include "core/game_manager.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ResurrectPopup, BasePopUp, freeResurrectButton, noButton, text)

void ResurrectPopup::Start() {
    freeResurrectButton->OnClick.Add(this, &ResurrectPopup::AcceptResurrectPressed);
    noButton->OnClick.Add(this, &ResurrectPopup::RestPressed);
    LocalizedLabel::Show(*text, {"Popups", "rise_text", {Game().ResurrectHPPercentage * 100}});
    // Whoever taps on while his hero falls has not read the question yet.
    noButton->SetInteractable(false);
    Tween::Wait(this, 2).Unscaled().OnComplete(this, [this] { noButton->SetInteractable(true); });
}

void ResurrectPopup::Answer(ResurrectResponse response) {
    if (resurrectResponse != ResurrectResponse::NONE) return;
    resurrectResponse = response;
    if (CanvasGroup) CanvasGroup->interactable = false;
}
