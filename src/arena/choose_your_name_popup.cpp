/*
 * Asks the player for a name, has the service accept it and stores it in the account. Each change
 * of the input checks the name again and locks the button with the reason that WhyNot gives.
 * OnContinue starts a task that waits for the service; gold, name and saved state change only
 * after it has succeeded. The first name is free, later ones cost CHANGE_NAME_PRICE.
 * OnNameSelected tells whether a name was set, both after success and when the player closes the
 * popup.
 */
#include "arena/choose_your_name_popup.h"

#include "app/hint.h"
#include "city/city_bus.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/purse.h"
#include "core/save_manager.h"
#include "engine/text/localized_label.h"
#include "engine/text/unicode.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "platform/platform.h"

REFLECTION_TYPE(ChooseYourNamePopup, BasePopUp, continueText, continuePayingText, continueButton, closeButton,
                continueLabel, nameInputField, validatingImage, errorDescriptionLabel, errorMessageLocalizedString,
                internetMessageLocalizedString)

bool ChooseYourNamePopup::HasName() { return !VisibleText(Account().PlayerArenaName).empty(); }

// Counts UTF-16 units of the visible text, 3 and 8 included. A character outside the basic plane,
// such as many emoji, counts as two.
static bool HasGoodLength(const std::string& name) {
    auto length = Utf16Length(VisibleText(name));
    return length >= 3 && length <= 8;
}

// An empty result means that nothing stands in the way. Length comes before gold, and gold matters
// only to those who already have a name.
LocalizedText ChooseYourNamePopup::WhyNot(const std::string& name) const {
    if (!HasGoodLength(name)) return errorMessageLocalizedString;
    return HasName() ? GoldMissing(CHANGE_NAME_PRICE, Account().Gold) : LocalizedText();
}

void ChooseYourNamePopup::Start() {
    nameInputField->OnChanged.Add(this, &ChooseYourNamePopup::OnNameUpdate);
    // Goes through the button, so the enter key takes the same way as a tap.
    nameInputField->OnSubmit.Add(this, [this](const std::string&) { continueButton->Click(); });
    continueButton->OnClick.Add(this, &ChooseYourNamePopup::OnContinue);
    closeButton->OnClick.Add(this, &ChooseYourNamePopup::ManualClose);
    // OnChanged hasn't been raised yet, so the button is locked here as for an empty name.
    LockWith(*continueButton, WhyNot(""));
    LocalizedLabel::Show(*continueLabel, HasName() ? continuePayingText.With({CHANGE_NAME_PRICE}) : continueText);
}

void ChooseYourNamePopup::OnNameUpdate(const std::string& name) {
    // "#" parts the name from what the service adds to it.
    if (name.find('#') != name.npos) {
        // "ab#c" becomes "abc". The second call finds no "#" and goes on to the checks, so this
        // ends after one round.
        auto clean = name;
        std::erase(clean, '#');
        return nameInputField->SetText(clean); // which leads here again
    }
    errorDescriptionLabel->GetObject().SetActive(false);
    if (!HasGoodLength(name)) ShowError(errorMessageLocalizedString);
    LockWith(*continueButton, WhyNot(name));
}

void ChooseYourNamePopup::OnContinue() {
    // Checked once more on the text as it will be sent, without what can't be seen.
    auto name = VisibleText(nameInputField->Text());
    if (!WhyNot(name)) validation = StartTask(ChangeNameValidation(name));
}

// The name is taken by value, because the task goes on after OnContinue and its local text are
// gone.
Task<> ChooseYourNamePopup::ChangeNameValidation(std::string name) {
    SetControlsInteractable(false);
    errorDescriptionLabel->GetObject().SetActive(false); // of the last try; both stand in one place
    validatingImage->SetActive(true);
    bool taken = true;
    // The catch only notes the failure; the controls are restored and the error shown below, where
    // the player can try again.
    try {
        co_await Platform::Get().accounts->SetPlayerName(name);
    } catch (const ServiceError&) {
        taken = false;
    }
    validatingImage->SetActive(false);
    if (!taken) {
        SetControlsInteractable(true);
        ShowError(internetMessageLocalizedString);
        co_return;
    }
    // Must come before the name is stored: HasName would then be true for everyone, and the first
    // name would cost gold too. A failed request has returned above, without payment.
    if (HasName()) Purse::OfAccount().Pay({.gold = CHANGE_NAME_PRICE});
    Account().PlayerArenaName = name;
    Game().saveManager->SaveGameState();
    // Sent after the account has changed, so listeners read the new name and gold.
    CityBus().Dispatch(OnStateModificatedEvent());
    OnNameSelected.Raise(this, true);
    Close();
}

void ChooseYourNamePopup::ManualClose() {
    StopTask(validation); // who doesn't wait for the service keeps name and gold
    OnNameSelected.Raise(this, false);
    Close();
}

void ChooseYourNamePopup::ShowError(const LocalizedText& error) {
    errorDescriptionLabel->GetObject().SetActive(true);
    LocalizedLabel::Show(*errorDescriptionLabel, error);
}

// The close button is left out on purpose of the wait: it can be pressed while the service is
// still being asked.
void ChooseYourNamePopup::SetControlsInteractable(bool interactable) {
    continueButton->SetInteractable(interactable);
    nameInputField->SetInteractable(interactable);
}
