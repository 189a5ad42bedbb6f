/*
 * Fills the settings dialog from the stored state, writes changes back as they are made, and opens
 * the dialogs that lead on from it. Start first sets the controls silently and then listens to
 * them, so showing a value doesn't count as changing it. What is visible depends on the current
 * scene, on where progress is kept and on whether a survey is offered.
 */
#include "services/settings_popup.h"

#include "app/audio_system.h"
#include "app/localization_manager.h"
#include "app/percent_text.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "core/settings_state.h"
#include "engine/numbers.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "platform/platform.h"
#include "run/return_to_menu_popup.h"
#include "services/survey_popup.h"
#include "tutorials/tutorial_manager.h"

REFLECTION_TYPE(SettingsPopup, BasePopUp, nextLocale, prevLocale, feedbackButton, returnToMenuButton, creditsButton,
                batteryButton, confirmEndTurnButton, confirmItemPrioButton, feedbackView, creditsContainer,
                confirmEndTurn, confirmItemPrio, account, savedOnDevice, SFXVolumeSlider, BGMVolumeSlider,
                sfxVolumeLabel, bgmVolumeLabel)

namespace {

// Volumes run as fractions and are shown as percentages: 0.5 becomes 50.
void ShowVolume(Label& label, float volume) { LocalizedLabel::Show(label, LocalizedPercent(volume * 100, 0)); }

} // namespace

void SettingsPopup::Start() {
    nextLocale->OnClick.Add(this, &SettingsPopup::NextLocale);
    prevLocale->OnClick.Add(this, &SettingsPopup::PrevLocale);
    feedbackButton->OnClick.Add(this, &SettingsPopup::OpenFeedbackPopup);
    returnToMenuButton->OnClick.Add(this, &SettingsPopup::OpenReturnToMenuPopup);
    creditsButton->OnClick.Add(this, &SettingsPopup::ShowCredits);

    batteryButton->SetOnSilently(SettingsState::BatterySaverActive());
    batteryButton->OnChanged.Add(this, &SettingsPopup::ToggleBatterySaverMode);
    BindConfirmation(*confirmEndTurnButton, "ConfirmEndTurnPopup");
    BindConfirmation(*confirmItemPrioButton, "ConfirmFightInArenaPopup");

    auto scene = Game().sceneTrantitionManager->CurrentScene();
    feedbackView->SetActive(SurveyPopup::IsOffered());
    // The flag is tested here too, because DisableCredits may be called before Start, which would
    // otherwise show the credits again.
    creditsContainer->SetActive(scene != Scene::Battle && scene != Scene::ArenaShop && !creditsForcedDisabled);
    confirmEndTurn->SetActive(scene == Scene::Battle);
    confirmItemPrio->SetActive(scene == Scene::ArenaShop);
    bool isLocal = Platform::Get().cloudSave->IsLocal(); // signing in would keep nothing safe
    account->SetActive(!isLocal);
    // When the cloud save is local and preferences can't be kept either, both this and the account
    // view stay hidden.
    savedOnDevice->SetActive(isLocal && Preferences::AreKept());

    SFXVolumeSlider->SetValueSilently(AudioSystem::CurrentSFXVolume());
    BGMVolumeSlider->SetValueSilently(AudioSystem::CurrentBGMVolume());
    ShowVolume(*sfxVolumeLabel, AudioSystem::CurrentSFXVolume());
    ShowVolume(*bgmVolumeLabel, AudioSystem::CurrentBGMVolume());
    SFXVolumeSlider->OnChanged.Add(this, &SettingsPopup::ChangeSFXVolumen);
    BGMVolumeSlider->OnChanged.Add(this, &SettingsPopup::ChangeBGMVolumen);
}

// The preference says that the player doesn't want to be asked, the toggle that they do.
void SettingsPopup::BindConfirmation(Toggle& toggle, const char* key) {
    // A stored 1 means don't ask; with another value the toggle is on. The handler keeps the key
    // as a bare pointer, so it has to outlive the toggle, as the string literals passed by Start
    // do.
    toggle.SetOnSilently(Preferences::GetInt(key) != 1);
    toggle.OnChanged.Add(this, [key](bool asks) { Preferences::SetInt(key, asks ? 0 : 1); });
}

void SettingsPopup::DisableCredits() {
    creditsForcedDisabled = true;
    creditsContainer->SetActive(false);
}

// The ends of the list are left to ChangeLocale: from locale 0, PrevLocale passes -1.
void SettingsPopup::NextLocale() { LocalizationManager::ChangeLocale(Texts::Locale() + 1); }
void SettingsPopup::PrevLocale() { LocalizationManager::ChangeLocale(Texts::Locale() - 1); }

void SettingsPopup::ChangeSFXVolumen(float volume) {
    AudioSystem::ChangeSFXVolumen(volume);
    ShowVolume(*sfxVolumeLabel, volume);
}
void SettingsPopup::ChangeBGMVolumen(float volume) {
    AudioSystem::ChangeBGMVolumen(volume);
    ShowVolume(*bgmVolumeLabel, volume);
}

void SettingsPopup::ToggleBatterySaverMode(bool on) {
    SettingsState::SetBatterySaverActive(on);
    // Comes after the setting is stored, so that the new frame rate can follow it.
    Game().UpdateTargetFrameRate();
}

void SettingsPopup::OpenFeedbackPopup() {
    auto* survey = PopupManager::Instance()->OpenPopup("SurveyPopup");
    // SurveyPopup notes a successful sending before it closes, so by now IsOffered is false and
    // the feedback button goes away. After a failure it stays.
    survey->OnClose.Add(this, [this](BasePopUp*) { feedbackView->SetActive(SurveyPopup::IsOffered()); });
}

void SettingsPopup::OpenReturnToMenuPopup() {
    auto* popup = PopupManager::Instance()->OpenPopup<ReturnToMenuPopup>("ReturnToMenuPopup");
    popup->OnConfirm.Add(this, &SettingsPopup::OnConfirm);
}

void SettingsPopup::ShowCredits() {
    Close();
    Game().sceneTrantitionManager->ChangeScene(Scene::Credits);
}

void SettingsPopup::OnConfirm(ReturnToMenuPopup*) {
    auto& game = Game();
    // Somebody who has come further only looked at the tutorial again.
    if (!Account().zonesCompleted.empty() && game.IsPlayingTutorial()) {
        TutorialManager::Instance()->CompleteFirstTutorials();
        game.playerState = nullptr;
        game.saveManager->DeletePlayerState();
    }
    // Listeners hear of it before the popups are closed.
    OnReturnToMenuConfirmed.Raise();
    PopupManager::Instance()->CloseAllPopups(true);
}
