// Darkens the Characters whom the card in use does not concern.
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
