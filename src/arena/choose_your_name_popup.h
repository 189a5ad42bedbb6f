// Asks for the name that rankings show. The first one is free.
#pragma once

#include "app/base_pop_up.h"
#include "engine/task.h"
#include "engine/text/texts.h"

class Button;
class Label;
class TextInput;

class ChooseYourNamePopup : public BasePopUp {
public:
    REFLECTED_TYPE(ChooseYourNamePopup)

    static constexpr float CHANGE_NAME_PRICE = 10000;

    Event<ChooseYourNamePopup*, bool> OnNameSelected; // once: whether there is a new one; nobody listens yet

protected:
    void Start() override;

private:
    static bool HasName();
    LocalizedText WhyNot(const std::string& name) const; // none for one that can be taken
    void OnNameUpdate(const std::string& name);
    void OnContinue();
    Task<> ChangeNameValidation(std::string name);
    void ManualClose();
    void ShowError(const LocalizedText& error);
    void SetControlsInteractable(bool interactable);

    LocalizedText continueText, continuePayingText;
    Ref<Button> continueButton, closeButton;
    Ref<Label> continueLabel;
    Ref<TextInput> nameInputField;
    Ref<Object> validatingImage;
    Ref<Label> errorDescriptionLabel;
    LocalizedText errorMessageLocalizedString, internetMessageLocalizedString;
    TaskHandle validation;
};
