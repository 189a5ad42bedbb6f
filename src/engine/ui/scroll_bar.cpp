/*
 * Shows a position as a handle within its track and lets a finger move it. Presses and drags
 * become shares of the track's length, less the grip on the handle. SetValue tells the listeners;
 * Show only moves the handle.
 */
#include "engine/ui/scroll_bar.h"

REFLECTION_TYPE(ScrollBar, Selectable, vertical, value, size, handle)

void ScrollBar::SetValue(float wanted) {
    wanted = std::clamp(wanted, 0.f, 1.f);
    if (wanted == value) return;
    Show(wanted, size);
    OnChanged.Raise(value);
}

void ScrollBar::Show(float newValue, float newSize) {
    newValue = std::clamp(newValue, 0.f, 1.f);
    newSize = std::clamp(newSize, 0.f, 1.f);
    if (newValue == value && newSize == size) return;
    value = newValue;
    size = newSize;
    Refresh();
}

float ScrollBar::ShareAt(vec2 screenPoint) const {
    auto* track = handle->GetObject().Parent()->GetRect();
    Rect area = track->LocalRect();
    int axis = vertical ? 1 : 0;
    return (track->ToLocal(vec3(screenPoint, 0))[axis] - area.min[axis]) / std::max(area.Size()[axis], 1.f);
}

void ScrollBar::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!IsPressed() || !handle) return;
    float start = value * (1 - size), share = ShareAt(event.position);
    // With value 0.5 and size 0.2 the handle covers 0.4 to 0.6. A press at 0.45 moves nothing; one
    // at 0.9 brings the handle's middle there, which is value 1.
    bool isOnHandle = share >= start && share <= start + size;
    grip = isOnHandle ? share - start : size / 2;
    OnDrag(event);
}

void ScrollBar::OnDrag(PointerEvent& event) {
    // A handle as long as the track has nowhere to go, and 1 - size would divide by zero.
    if (!IsPressed() || !handle || size >= 1) return;
    SetValue((ShareAt(event.position) - grip) / (1 - size));
}

void ScrollBar::Refresh() {
    Selectable::Refresh();
    if (!handle) return;
    int axis = vertical ? 1 : 0;
    vec2 min(0), max(1);
    min[axis] = value * (1 - size);
    max[axis] = min[axis] + size;
    handle->SetAnchors(min, max);
}
