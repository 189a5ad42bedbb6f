// ScrollView: clips content that is larger than itself, and lets a finger scroll it.
#pragma once

#include "engine/ui/pointer.h"
#include "engine/ui/scroll_bar.h"

class ScrollView : public Component, public Draggable, public Hoverable {
public:
    REFLECTED_TYPE(ScrollView)

    Event<vec2> OnScrolled; // the new position

    bool horizontal = false, vertical = true;
    bool elastic = true; // goes a little beyond its ends and comes back
    bool inertia = true; // rolls on after it was let go

    // From 0 to 1: x from the left end, y from the bottom; 1 is the top. What fits stays at 0, 1.
    vec2 Position() const;
    void SetPosition(vec2 position);
    void SetVerticalPosition(float y) { SetPosition({Position().x, y}); }
    void Stop(); // rolls no further

    RectTransform* Content() const { return content.Get(); }
    RectTransform& Viewport() const;
    Rect ContentArea() const; // seen from the viewport's pivot

    // Only along the way it scrolls, so that one across it inside or outside gets the others.
    bool TakesDrag(vec2 moved) const override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;

    void Changed() override;

protected:
    void Start() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    vec2 Room() const;   // how far the content can move
    vec2 Excess() const; // by which it lies beyond an end: the way back
    void Shift(vec2 way);
    void Roll(float seconds);
    vec2 WheelWay() const;     // how far the mouse wheel would move the content in this frame
    bool IsUnderWheel() const; // the innermost one under the mouse that can follow it

    Ref<RectTransform> viewport; // none: its own rectangle
    Ref<RectTransform> content;
    Ref<ScrollBar> horizontalBar, verticalBar;

    bool dragging = false;
    bool loose = false;  // since a finger moved it, until it has come to rest
    vec2 grip{0};        // where the finger took hold, from the content's corner
    vec2 velocity{0};    // units a second
    vec2 last{0};        // the content's place in the last frame
    vec2 scrolled{0, 1}; // the position as last told; tweens and scripts set it
};
