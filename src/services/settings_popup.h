// The settings: sound, language, battery, what the game asks before it acts, and the ways out.
#pragma once

#include "app/base_pop_up.h"

class Button;
class Label;
class ReturnToMenuPopup;
class Slider;
class Toggle;

class SettingsPopup : public BasePopUp {
public:
    REFLECTED_TYPE(SettingsPopup)

    Event<> OnReturnToMenuConfirmed;

    void DisableCredits(); // for a dialog above others, which leaving for the credits would close

protected:
    void Start() override;

private:
    void NextLocale();
    void PrevLocale();
    void ChangeSFXVolumen(float volume);
    void ChangeBGMVolumen(float volume);
    void ToggleBatterySaverMode(bool on);
    void OpenFeedbackPopup();
    void OpenReturnToMenuPopup();
    void ShowCredits();
    void OnConfirm(ReturnToMenuPopup* popup);
    void BindConfirmation(Toggle& toggle, const char* key);

    Ref<Button> nextLocale, prevLocale, feedbackButton, returnToMenuButton, creditsButton;
    Ref<Toggle> batteryButton, confirmEndTurnButton, confirmItemPrioButton;
    Ref<Object> feedbackView, creditsContainer, confirmEndTurn, confirmItemPrio;
    Ref<Object> account, savedOnDevice; // one of them is shown
    Ref<Slider> SFXVolumeSlider, BGMVolumeSlider;
    Ref<Label> sfxVolumeLabel, bgmVolumeLabel;
    bool creditsForcedDisabled = false;
};
