// What buttons, toggles, sliders ... have in common: whether the player can use them, how they
// look pressed and disabled, and that a finger finds them however small they are.
#pragma once

#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

class Selectable : public Component, public Pressable {
public:
    REFLECTED(Selectable)

    void SetInteractable(bool interactable);
    bool IsInteractable() const { return interactable; } // as it was set
    bool IsUsable() const; // that, and its object is active and no canvas group above it says no
    bool IsPressed() const { return pressed; }

    Ref<Image> picture;
    SpriteRef pressedSprite, disabledSprite; // the picture's own one where there is none
    Ref<RectTransform> content;              // the text or icon on it: sinks when pressed, pales when disabled

    static Event<> OnRefused; // somebody has pressed one that can't be used now; it shakes its head

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

    // A control with less than this much room for a finger takes it from around it.
    static constexpr float leastTouchSize = 112;
    // The control that a finger means which just missed it. front: what the finger hits; the
    // control must lie on it, or there must be nothing else there that takes a press.
    // What is only pressed, as signs that explain themselves, is found like that where at most the world lies behind.
    static Object* FindSmallNear(vec2 screenPoint, Object* front);

protected:
    void OnEnable() override { Refresh(); }
    void OnDisable() override;
    void Changed() override { Refresh(); }
    virtual void Refresh(); // shows the state that it is in

private:
    void Sink(bool down);

    bool interactable = true;
    bool pressed = false;
    bool pale = false; // the content
    float depth = 0;   // how far the content has sunk
    Tween sinking;
};
