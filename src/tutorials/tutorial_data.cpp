#include "tutorials/tutorial_data.h"

REFLECTION_TYPE(TutorialAction, Definition, hand, card, point, goal, hold, until, count)
REFLECTION_TYPE(TutorialData, Definition, tutorialID, requirements, localizedText, dialogOwnerName, warrior,
                evilWarrior, position, blockInput, overlay, tutorialActions)

void TutorialData::AfterRead() {
    if (auto type = FromName<TutorialType>(name)) tutorial = *type;
}
