// The label beside it shows the version of the game.
#pragma once

#include "engine/component.h"

class VersionLabel : public Component {
public:
    REFLECTED_TYPE(VersionLabel)

protected:
    void Start() override;
};
