/*
 * Pairs a picture with its number and explains it while the first finger presses: the explanation
 * opens on the way down, closes on release, and a short tap leaves a hint if there is text for
 * one.
 */
#include "battle/view/battle_icon.h"

#include "app/hint.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION(BattleIcon, Component, iconImage, count)

void BattleIcon::Show(const Sprite* picture, const std::string& number) {
    iconImage->sprite = picture;
    count->text = number;
    count->size = number.ends_with('%') || number.size() > 3 ? 29 : 37; // else "4" and a neighbour's "0%" read as 40%
}

void BattleIcon::OnPointerDown(PointerEvent& event) {
    if (!event.IsFirst()) return;
    pressed = Clock::unscaledTime;
    Explain(true);
}
void BattleIcon::OnPointerUp(PointerEvent& event) {
    if (!event.IsFirst()) return;
    Explain(false);
    // A cancelled touch still closes the explanation above, but leaves no hint.
    bool isTap = !event.cancelled && Clock::unscaledTime - pressed < Hint::shortTap;
    auto text = isTap ? Explanation() : "";
    if (!text.empty()) Hint::SayText(GetObject(), text);
}
