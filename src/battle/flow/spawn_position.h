// A place where a combatant stands.
#pragma once

#include "engine/object.h"

class Character;

class SpawnPosition : public Component {
public:
    REFLECTED_TYPE(SpawnPosition)

    ::Character* Character = nullptr; // who came here last
    Ref<Object> SelectionObject;      // the marker of a chosen one

    bool IsFree() const; // nobody living stands here
};
