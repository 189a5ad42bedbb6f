// Asks a fallen hero's player: back to life, or is the run over?
#pragma once

#include "app/base_pop_up.h"
#include "core/run_dialogs.h"

class Button;
class Label;

// Both buttons go through Answer, so the response leaves NONE once and doesn't change again while
// this popup lives.
class ResurrectPopup : public BasePopUp, public IResurrectDialog {
public:
    REFLECTED_TYPE(ResurrectPopup)

    ResurrectResponse Response() const override { return resurrectResponse; }

protected:
    void Start() override;

private:
    void AcceptResurrectPressed() { Answer(ResurrectResponse::YES); }
    void RestPressed() { Answer(ResurrectResponse::NO); }
    void Answer(ResurrectResponse response);
    Task<> OfferRest();

    Ref<Button> freeResurrectButton, noButton;
    Ref<Label> text;
    // NONE means that nothing has been pressed yet; Answer tells a first press from a later one by
    // it.
    ResurrectResponse resurrectResponse = ResurrectResponse::NONE;
};
