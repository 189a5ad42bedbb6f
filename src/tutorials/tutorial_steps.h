// What the steps of lessons need of the game: where something is, and when something has been done.
#pragma once

#include "engine/object.h"
#include "engine/task.h"

class TutorialAction;

namespace TutorialSteps {

// On the screen, as scripts name it; or the hero's next "Energy", the first "Card" that takes one, a "FreeCell" of the
// cards on the map.
Object* Find(const std::string& point); // none while it isn't there

void Prepare(const TutorialAction& step);
Task<> Done(const TutorialAction& step); // ends also when it can't be done any more

} // namespace TutorialSteps
