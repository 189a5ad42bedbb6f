// The settings, opened from everywhere.
#pragma once

#include "app/base_pop_up.h"

class Button;
class Label;
class Slider;

class SettingsPopup : public BasePopUp {
public:
    REFLECTED_TYPE(SettingsPopup)

    Event<> OnReturnToMenuConfirmed;

    void DisableCredits(); // where leaving for them would lose the place

protected:
    void Start() override;

private:
    void NextLocale();
    void PrevLocale();
    void ChangeSFXVolumen(float volume);
    void ChangeBGMVolumen(float volume);
    void ToggleBatterySaverMode();
    void ToggleConfirmPopup();
    void ToggleConfirmItemPrioPopup();
    void OpenFeedbackPopup();
    void OpenReturnToMenuPopup();
    void ShowCredits();
    void ClosePopup();
    void OnConfirm();
    void RefreshCredits();

    Ref<Button> nextLocale, prevLocale, closeButton, feedbackButton, returnToMenuButton, batteryButton, creditsButton,
        confirmEndTurnButton, confirmItemPrioButton;
    Ref<Animator> batteryButtonAnimator, confirmEndTurnAnimator, confirmItemPrioAnimator;
    Ref<Object> feedbackView, creditsContainer, confirmEndTurn, confirmItemPrio, stagingLabel;
    Ref<Slider> SFXVolumeSlider, BGMVolumeSlider;
    Ref<Label> sfxVolumeLabel, bgmVolumeLabel;
    bool creditsForcedDisabled = false;
};
