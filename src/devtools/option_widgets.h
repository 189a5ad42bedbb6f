// Small controls of the developer's panel: a tick, a number with its steps, one of several choices.
#pragma once

#include "engine/ui/button.h"

class Label;
class TextInput;

class CheckBoxOption : public Component {
public:
    REFLECTED_TYPE(CheckBoxOption)

    bool isOn = false;

    void Setup(std::function<void(bool)> callback);

private:
    void OnPressed();

    std::function<void(bool)> callback;
    Ref<Object> checkBox; // the tick
    Ref<Button> checkBoxBtn;
};

class NumberSliderOption : public Component {
public:
    REFLECTED_TYPE(NumberSliderOption)

    int currentAmount = 0; // what is typed may lie beyond the limits of the buttons

    void Setup(int steps, int min, int max, std::function<void(int)> callback);

private:
    void Add(int amount);
    void OnTyped(const std::string& text);

    std::function<void(int)> callback;
    int steps = 0, min = 0, max = 0;
    Ref<Button> plusBtn, minusBtn, getBtn;
    Ref<TextInput> inputField;
};

class OptionsSliderOption : public Component {
public:
    REFLECTED_TYPE(OptionsSliderOption)

    int optionIndex = 0;

    template <class T>
    void Setup(std::vector<std::string> labels, std::vector<T> options, std::function<void(const T&)> getCallback) {
        Show(std::move(labels), [options = std::move(options), getCallback = std::move(getCallback)](int index) {
            getCallback(options.at(size_t(index)));
        });
    }

private:
    void Show(std::vector<std::string> labels, std::function<void(int)> newCallback);
    void Move(int step);

    std::function<void(int)> callback;
    std::vector<std::string> optionLabels;
    Ref<Button> nextBtn, prevBtn, getBtn;
    Ref<Label> optionLbl;
};
