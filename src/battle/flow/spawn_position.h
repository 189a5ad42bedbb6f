// A place for a combatant of one side.
#pragma once

#include "engine/object.h"

class Character;

class SpawnPosition : public Component {
public:
    REFLECTED_TYPE(SpawnPosition)

    ::Character* Character = nullptr; // who came here last
    Ref<Transform> view;              // where its slime stands; none in a battle without pictures
    Ref<Transform> turnPlace;         // where it acts, if not where its whole side does
    Ref<Transform> besideBoss;        // where this place is when a boss fights, who needs more room
    Ref<Object> SelectionObject;      // marks it as chosen

    ::Character* Living() const; // who stands here, or none
    void MakeRoomForABoss();     // before anybody comes
    bool IsFree() const { return !Living(); }
    void Select(bool on);

protected:
    void LateUpdate() override;
};
