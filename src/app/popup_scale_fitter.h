// Makes a dialog smaller on wide screens, so that it fits the height. Nothing in the game uses this yet.
#pragma once

#include "engine/object.h"

class PopupScaleFitter : public Component {
public:
    REFLECTED_TYPE(PopupScaleFitter)

    float extraScaleFactor = 1;

    void ScaleToFitScreen();

protected:
    void Start() override { ScaleToFitScreen(); }
    void Update() override;

private:
    float fittedAspect = 0; // of the screen, the last time
};
