/*
 * Keeps two values apart, the one the bar is heading for and the one it shows. A tween carries the
 * second to the first, and each of its steps redraws fill and number.
 */
#include "run/progress_bar.h"

#include "engine/numbers.h"
#include "engine/text/texts.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ProgressBar, Component, image, amountLabel, animCurve, textFormat)

void ProgressBar::Setup(float current, float total) {
    running.Kill();
    currentValue = current;
    totalValue = total;
    Show(current);
}

void ProgressBar::Add(float value) {
    currentValue = std::min(currentValue + value, totalValue);
    UpdateValue();
}

void ProgressBar::UpdateValue() {
    running.Kill();
    running = Tween::Value(this, viewValue, currentValue, 0.5f, [this](float value) { Show(value); })
                  .Ease(animCurve)
                  .OnComplete(this, [this] {
                      // Compares what is shown, so a run that stops at 30 of 100 raises nothing.
                      if (viewValue == totalValue) OnComplete.Raise();
                  });
}

void ProgressBar::Show(float value) {
    viewValue = value;
    // A total of zero gives an empty bar instead of a division by zero.
    if (image) image->fillAmount = totalValue > 0 ? value / totalValue : 0;
    if (amountLabel) amountLabel->text = Texts::Format(textFormat, {Round(value), totalValue});
}
