/*
 * Connects the buttons of three small controls with the callbacks that their owner hands over. The
 * tick reports at each press, whereas the number and the choice only change what they show until
 * their get button is pressed. No button has a listener before the control was set up.
 */
#include "devtools/option_widgets.h"

#include <charconv>

#include "engine/ui/text_input.h"

REFLECTION_TYPE(CheckBoxOption, Component, isOn, checkBox, checkBoxBtn)
REFLECTION_TYPE(NumberSliderOption, Component, currentAmount, plusBtn, minusBtn, getBtn, inputField)
REFLECTION_TYPE(OptionsSliderOption, Component, optionIndex, nextBtn, prevBtn, getBtn, optionLbl)

void CheckBoxOption::Setup(std::function<void(bool)> newCallback) {
    callback = std::move(newCallback);
    checkBoxBtn->OnClick.Add(this, &CheckBoxOption::OnPressed);
    checkBox->SetActive(false);
}

void CheckBoxOption::OnPressed() {
    isOn = !isOn;
    checkBox->SetActive(isOn);
    callback(isOn);
}

void NumberSliderOption::Setup(int newSteps, int newMin, int newMax, std::function<void(int)> newCallback) {
    callback = std::move(newCallback);
    // The first amount is one step, so with steps of 100 the field opens at 100.
    currentAmount = steps = newSteps;
    min = newMin;
    max = newMax;
    plusBtn->OnClick.Add(this, [this] { Add(steps); });
    minusBtn->OnClick.Add(this, [this] { Add(-steps); });
    getBtn->OnClick.Add(this, [this] { callback(currentAmount); });
    inputField->SetText(std::to_string(currentAmount));
    inputField->OnChanged.Add(this, &NumberSliderOption::OnTyped);
}

void NumberSliderOption::Add(int amount) {
    // With steps of 100 and a limit of 250, plus leads from 200 to 250. An amount typed beyond the
    // limits is pulled back by the next press.
    currentAmount = std::clamp(currentAmount + amount, min, max);
    inputField->SetText(std::to_string(currentAmount));
}

void NumberSliderOption::OnTyped(const std::string& text) {
    std::from_chars(text.data(), text.data() + text.size(), currentAmount); // other texts change nothing
}

void OptionsSliderOption::Show(std::vector<std::string> labels, std::function<void(int)> newCallback) {
    callback = std::move(newCallback);
    optionLabels = std::move(labels);
    nextBtn->OnClick.Add(this, [this] { Move(1); });
    prevBtn->OnClick.Add(this, [this] { Move(-1); });
    getBtn->OnClick.Add(this, [this] { callback(optionIndex); });
    Move(0);
}

void OptionsSliderOption::Move(int step) {
    int count = int(optionLabels.size());
    // The added count keeps the remainder from going negative: of three choices, one step back
    // from 0 gives (0 - 1 + 3) % 3 = 2. There must be at least one label, as the count divides.
    optionIndex = (optionIndex + step + count) % count;
    optionLbl->text = optionLabels[size_t(optionIndex)];
}
