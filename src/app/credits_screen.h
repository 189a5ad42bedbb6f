// Who made this: rolls by, and leads back to where it was opened.
#pragma once

#include "engine/object.h"

class Button;

class CreditsScreen : public Component {
public:
    REFLECTED_TYPE(CreditsScreen)

    void BackToPreviousScene();

protected:
    void Start() override;
    void Update() override;

private:
    float scrollSpeed = 3; // units a second
    Ref<Button> skipBtn;
    bool isTransitioninToNextScene = false;
};
