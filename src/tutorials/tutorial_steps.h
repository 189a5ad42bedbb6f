// What the steps of lessons (TutorialAction) need of the game: finding the objects that they point at, preparing the
// hero's hand and backpack, and waiting until the player has done what they ask for.
#pragma once

#include "engine/object.h"
#include "engine/task.h"

class TutorialAction;

namespace TutorialSteps {

// An active object by the name that scripts use, or by one of the roles in tutorial_steps.cpp: the hero's next
// "Energy", the "Card" that it fits on, all "Foes" ...
std::vector<Object*> FindAll(const std::string& point); // none while it isn't there; several only for a role
Object* Find(const std::string& point);                 // the first of them
bool IsRole(std::string_view point);

void Prepare(const TutorialAction& step);    // a second time it changes nothing
bool IsEquipped(const TutorialAction& step); // its card lies among those that fight
Task<> Done(const TutorialAction& step);     // ends also when it can't be done any more

// Hides an object for as long as this lives, however the flow that holds it ends.
class Hidden {
public:
    explicit Hidden(Object* object) : object(object) { Show(false); }
    Hidden(const Hidden&) = delete;
    ~Hidden() { Show(true); }

private:
    void Show(bool visible) const {
        if (object) object->SetActive(visible);
    }
    Ref<Object> object;
};

} // namespace TutorialSteps
