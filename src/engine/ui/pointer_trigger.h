// PointerTrigger: turns the pointer events of its object into Events that other components can listen to.
#pragma once

#include "engine/ui/pointer.h"

class PointerTrigger : public Component, public Pressable, public Clickable, public Hoverable {
public:
    REFLECTED_TYPE(PointerTrigger)

    Event<PointerEvent&> OnDown, OnUp, OnClick, OnEnter, OnExit;

    void OnPointerDown(PointerEvent& event) override { OnDown.Raise(event); }
    void OnPointerUp(PointerEvent& event) override { OnUp.Raise(event); }
    void OnPointerClick(PointerEvent& event) override { OnClick.Raise(event); }
    void OnPointerEnter(PointerEvent& event) override { OnEnter.Raise(event); }
    void OnPointerExit(PointerEvent& event) override { OnExit.Raise(event); }
};
