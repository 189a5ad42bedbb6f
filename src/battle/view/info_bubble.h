// A bubble that explains something small: as large as any other, however small its owner is drawn,
// and all of it on the screen.
#pragma once

#include "engine/object.h"

class InfoBubble : public Component {
public:
    REFLECTED_TYPE(InfoBubble)

    static float FullScale(const Object& bubble); // for the tweens that open it

protected:
    void OnEnable() override { home = GetTransform().LocalPosition(); }
    void LateUpdate() override;

private:
    vec3 home{0}; // where it would stand on an endless screen
};
