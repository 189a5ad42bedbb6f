/*
 * Shows a message by running a fade and a rise side by side, both of which Hide brings to their
 * end at once.
 */
#include "classes/ui_message.h"

#include "engine/ui/canvas_group.h"

REFLECTION_TYPE(UIMessage, Component, canvasGroup, messageContainer, duration)

void UIMessage::Start() {
    // Show may have been called before Start; its fade then keeps control of the alpha.
    if (!fading.IsPlaying()) canvasGroup->alpha = 0;
}

void UIMessage::Hide() {
    fading.Complete();
    moving.Complete();
}

void UIMessage::Show() {
    constexpr float rise = 5;
    Hide();
    vec2 place = messageContainer->AnchoredPosition();
    fading = Tween::Fade(canvasGroup, 0, duration).From(1).Ease(Ease::InQuad);
    moving =
        Tween::MoveAnchored(&messageContainer->GetObject(), {place.x, place.y + rise}, duration).From(vec2(place.x, 0));
}
