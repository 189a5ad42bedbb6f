// The meter of a hero's skill as the skill's explanation shows it.
#pragma once

#include "engine/object.h"

class PlayerState;

class InfoSkillUI : public Component {
public:
    REFLECTED(InfoSkillUI)

    virtual void Setup(const PlayerState& playerState) = 0;
};
