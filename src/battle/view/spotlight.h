// Light on the battlefield: while somebody acts by itself, or a card of the hero is played, all who have
// nothing to do with it stand in the shade.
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
