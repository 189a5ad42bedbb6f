// Slider: a number between a minimum and a maximum, set by dragging a handle.
#pragma once

#include "engine/ui/selectable.h"

class Slider : public Selectable, public Draggable {
public:
    REFLECTED_TYPE(Slider)

    Event<float> OnChanged;
    Event<> OnPressed, OnReleased;

    float Value() const { return value; }
    void SetValue(float value); // kept within the ends
    void SetValueSilently(float value);
    float Max() const { return max; }
    void SetRange(float min, float max); // the value follows
    void SetMax(float newMax) { SetRange(min, newMax); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    bool TakesDrag(vec2) const override { return IsPressed(); }
    void OnDrag(PointerEvent& event) override;

protected:
    void OnDisable() override;
    void Refresh() override;

private:
    float Fitting(float value) const;
    void FollowFinger(vec2 screenPoint);
    void EndPress();

    float min = 0, max = 1, value = 0;
    bool wholeNumbers = false;
    Ref<RectTransform> handle; // moves along its parent's width
    Ref<RectTransform> fill;   // from the left end of its parent to the handle
    bool held = false;
};
