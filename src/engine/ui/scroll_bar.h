// ScrollBar: shows and changes the position of a ScrollView.
#pragma once

#include "engine/ui/selectable.h"

class ScrollBar : public Selectable, public Draggable {
public:
    REFLECTED_TYPE(ScrollBar)

    Event<float> OnChanged;

    float Value() const { return value; } // 0 to 1, from the left or from the bottom
    void SetValue(float value);
    float Size() const { return size; } // of the handle, as a share
    void Show(float value, float size); // without telling anyone

    void OnPointerDown(PointerEvent& event) override;
    bool TakesDrag(vec2) const override { return IsPressed(); }
    void OnDrag(PointerEvent& event) override;

protected:
    void Refresh() override;

private:
    float ShareAt(vec2 screenPoint) const; // of the length, from 0 to 1

    bool vertical = true;
    float value = 0, size = 1;
    Ref<RectTransform> handle; // within its parent
    float grip = 0;            // where on the handle the finger is, as a share of the length
};
