#include "tutorials/tutorial_data.h"

REFLECTION_TYPE(TutorialAction, Definition, hand, card, point, goal, hold, onlyLook, until, count, timeToWait)
REFLECTION_TYPE(TutorialData, Definition, tutorialID, requirements, localizedText, dialogOwnerName, warrior,
                evilWarrior, position, sequence, textPositions, blockInput, overlay, tutorialActions)

void TutorialData::AfterRead() {
    if (auto type = FromName<TutorialType>(name)) tutorial = *type;
}
