/*
 * Turns two buttons into one lasting answer. Start wires both and holds the refusing one back for
 * a while; the first press is kept and closes the question to further input.
 */
#include "run/resurrect_popup.h"

#include "core/game_manager.h"
#include "engine/input.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ResurrectPopup, BasePopUp, freeResurrectButton, noButton, text)

void ResurrectPopup::Start() {
    freeResurrectButton->OnClick.Add(this, &ResurrectPopup::AcceptResurrectPressed);
    noButton->OnClick.Add(this, &ResurrectPopup::RestPressed);
    // The percentage is kept as a fraction: 0.5 is shown as 50.
    LocalizedLabel::Show(*text, {"Popups", "rise_text", {Game().ResurrectHPPercentage * 100}});
    StartTask(OfferRest());
}

// Whoever taps on while his hero falls has not read the question yet.
Task<> ResurrectPopup::OfferRest() {
    noButton->SetInteractable(false);
    // Both must hold: two seconds open and 0.6 without a touch. A touch that ends at 1.9 seconds
    // delays the button to about 2.5.
    for (float open = 0, calm = 0; open < 2 || calm < 0.6f;) {
        co_await NextFrame();
        open += Clock::unscaledDeltaTime;
        calm = Input::FirstTouch() ? 0 : calm + Clock::unscaledDeltaTime;
    }
    noButton->SetInteractable(true);
}

void ResurrectPopup::Answer(ResurrectResponse response) {
    if (resurrectResponse != ResurrectResponse::NONE) return;
    resurrectResponse = response;
    if (CanvasGroup) CanvasGroup->interactable = false;
}
