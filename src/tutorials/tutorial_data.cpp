/*
 * Registers the fields of lessons and steps for reflection; after reading, AfterRead turns the
 * definition's name into its TutorialType and throws when no such value exists.
 */
#include "tutorials/tutorial_data.h"

REFLECTION_TYPE(TutorialAction, Definition, hand, card, point, goal, frame, hold, onlyLook, until, count, timeToWait)
REFLECTION_TYPE(TutorialData, Definition, tutorialID, requirements, localizedText, dialogOwnerName, warrior,
                evilWarrior, position, sequence, textPositions, blockInput, overlay, tutorialActions)

void TutorialData::AfterRead() {
    auto type = FromName<TutorialType>(name);
    if (!type) throw std::runtime_error("it is missing from the list in core/tutorial_type.h");
    tutorial = *type;
}
