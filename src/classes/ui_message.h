// A short message that rises and fades by itself.
#pragma once

#include "engine/motion/tween.h"

class CanvasGroup;

class UIMessage : public Component {
public:
    REFLECTED_TYPE(UIMessage)

    void Show();
    void Hide();

protected:
    void Start() override;

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<RectTransform> messageContainer; // moves
    float duration = 1.2f;
    Tween fading, moving;
};
