// A bar that runs to its new value, with its number on it.
#pragma once

#include "engine/motion/tween.h"

class Image;
class Label;

class ProgressBar : public Component {
public:
    REFLECTED_TYPE(ProgressBar)

    Event<> OnComplete; // it has run to its very end

    float currentValue = 0; // where it stands, or is heading
    float totalValue = 1;

    void Setup(float current, float total); // at once
    void Add(float value);
    void UpdateValue(); // runs to currentValue

private:
    void Show(float value);

    Ref<Image> image;
    Ref<Label> amountLabel;
    AnimationCurve animCurve{Ease::OutQuad};
    std::string textFormat = "{0} / {1}";
    float viewValue = 0; // as it looks now
    Tween running;
};
