// The hero's portrait on the run map: opens the hero's page.
#pragma once

#include "engine/motion/tween.h"

class BasePopUp;
class Button;
class Canvas;

class CharacterMapInfoButton : public Component {
public:
    REFLECTED_TYPE(CharacterMapInfoButton)

    void ActiveButton(bool active);
    void OverrideSortPlayerInfoButton(bool active); // in front of dialogs

protected:
    void Start() override;

private:
    void Callback();
    void OnInfoClosing(BasePopUp* info);

    Ref<Button> button;
    Ref<Canvas> canvas;
    bool wasPlayerInfoCanvasOverride = false;
    Tween openPlayerDeravInfoTweenScale;
};
