/*
 * Turns a finger's place along the track into a number, and the number back into the anchors of
 * handle and fill. A new value ends in Refresh, which rounds and clamps it before it is shown, so
 * SetValueSilently may store a raw one. The held flag pairs one OnPressed with one OnReleased,
 * also when the slider is disabled in mid-drag.
 */
#include "engine/ui/slider.h"

REFLECTION_TYPE(Slider, Selectable, min, max, wholeNumbers, value, handle, fill)

float Slider::Fitting(float wanted) const {
    if (wholeNumbers) wanted = std::nearbyint(wanted);
    // With max below min the upper end becomes min, as std::clamp needs ordered ends.
    return std::clamp(wanted, min, std::max(min, max));
}

void Slider::SetValue(float wanted) {
    // Compares the fitted number: in whole numbers 3.2 and 3.4 both give 3, so a small drag raises
    // nothing.
    if (Fitting(wanted) == value) return;
    SetValueSilently(wanted);
    OnChanged.Raise(value);
}

void Slider::SetValueSilently(float wanted) {
    value = wanted;
    Refresh();
}

void Slider::SetRange(float newMin, float newMax) {
    min = newMin;
    max = newMax;
    SetValue(value);
    // SetValue returns early if the value still fits, but its share has changed: 5 moves from a
    // half of 0..10 to a quarter of 0..20.
    Refresh();
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!IsPressed() || std::exchange(held, true)) return;
    OnPressed.Raise();
    FollowFinger(event.position);
}

void Slider::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    EndPress();
}

void Slider::OnDrag(PointerEvent& event) {
    if (IsPressed() && IsUsable()) FollowFinger(event.position);
}

void Slider::OnDisable() {
    Selectable::OnDisable();
    EndPress();
}

void Slider::EndPress() {
    if (std::exchange(held, false)) OnReleased.Raise();
}

void Slider::FollowFinger(vec2 screenPoint) {
    auto* track = handle ? handle->GetObject().Parent()->GetRect() : GetObject().GetRect();
    Rect area = track->LocalRect();
    float share = (track->ToLocal(vec3(screenPoint, 0)).x - area.min.x) / std::max(area.Size().x, 1.f);
    SetValue(Lerp(min, max, std::clamp(share, 0.f, 1.f)));
}

void Slider::Refresh() {
    Selectable::Refresh();
    value = Fitting(value); // a file or a script may have set anything
    float share = max > min ? (value - min) / (max - min) : 0;
    if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
    if (fill) fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
}
