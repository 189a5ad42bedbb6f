// Darkens the Characters that take no part in the current action.
#pragma once

#include "engine/object.h"

class Character;

class Spotlight : public Component {
public:
    REFLECTED_TYPE(Spotlight)

protected:
    void Update() override;

private:
    static Character* Acting();
    static bool IsInvolved(const Character& one, const Character& acting);
};
