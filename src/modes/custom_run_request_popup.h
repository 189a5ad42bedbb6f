// Asks for the seed text of a custom run.
#pragma once

#include "app/base_pop_up.h"

class Button;
class Label;
class TextInput;

class CustomRunRequestPopup : public BasePopUp {
public:
    REFLECTED_TYPE(CustomRunRequestPopup)

protected:
    void Start() override;

private:
    void ShowRunsUnderWay(); // only its word leads back to a run that was left
    void OnSeedUpdatedHandler(const std::string& seed);
    void OnContinue();

    Ref<TextInput> seedInputField;
    Ref<Button> continueButton, closeButton;
    Ref<Object> sprout; // comes up once there is a word
    Ref<Label> description, hint;
    std::string latest; // run under way, if any: an empty field stands for its word
};
