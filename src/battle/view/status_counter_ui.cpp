/*
 * Shows a number or a word that pops out and destroys itself three seconds later. Setup and Say
 * prepare the label's look, then both hand over to Rise, which sets the text, finds a free spot on
 * the screen and starts the animation.
 */
#include "battle/view/status_counter_ui.h"

#include "engine/draw/screen.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StatusCounterUI, Component, negativeStatusColor, positiveStatusColor, negativeShieldStatusColor,
                positiveShieldStatusColor, effectiveStatusColor, uneffectiveStatusColor, anim, label, offsetPositions)

void StatusCounterUI::Setup(float amount, bool isPositive, float effectiveness, bool shield) {
    // Effectiveness goes before shield, and shield before the common colours: a strong hit on a
    // shield still gets the effective colour.
    if (effectiveness > 1) label->color = effectiveStatusColor;
    else if (effectiveness < 1) label->color = uneffectiveStatusColor;
    else if (shield) label->color = isPositive ? positiveShieldStatusColor : negativeShieldStatusColor;
    else label->color = isPositive ? positiveStatusColor : negativeStatusColor;
    Rise((isPositive ? "+" : "") + NumberText(amount), effectiveness > 1);
}

void StatusCounterUI::Say(const std::string& word) {
    // Has to be set before Rise, which measures the label.
    label->size = 60;
    Rise(word, false);
}

void StatusCounterUI::Rise(const std::string& text, bool pops) {
    label->text = text;
    auto& place = GetTransform();
    if (int count = int(offsetPositions.size())) {
        // Shared by all counters, so that successive ones take different offsets. With the five
        // defaults the first takes {40, 40}, and the fifth comes back to {0, 0}.
        lastOffset = (lastOffset + 1) % count;
        place.SetLocalPosition(place.LocalPosition() + vec3(offsetPositions[size_t(lastOffset)], 0));
    }
    // All of it stays on the screen, also at its largest.
    float largest = pops ? 1.6f : 1.12f;
    // A label 100 wide that pops needs 160, so its middle stays at least 80 from either side. The
    // cap at the screen's width keeps the lower bound of the clamp from passing the upper one.
    float half = std::min(label->PreferredSize().x * largest, Screen::Size().x) / 2;
    vec3 middle = place.Position();
    place.SetPosition(vec3(std::clamp(middle.x, half, Screen::Size().x - half), middle.y, middle.z));
    anim->SetTrigger(pops ? "effective" : "normal");
    Tween::Wait(this, 3).OnComplete(this, [this] { GetObject().Destroy(); });
}
