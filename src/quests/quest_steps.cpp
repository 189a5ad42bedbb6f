// Quests as lines of the guides that tell how to meet a class.
#include "city/steps_to_unlock.h"
#include "quests/quest_definition.h"

namespace {

class StepQuestUnlockClass : public StepsToUnlock {
    REFLECT_TYPE(StepQuestUnlockClass, StepsToUnlock, definition)

    Shared<QuestDefinition> definition;

    std::string Description() const override { return definition->GetDescription(); }
    bool IsCompleted() const override { return definition->IsSettled(); }
};

// A part of the bard's story.
class StepHelpBard : public StepsToUnlock {
    REFLECT_TYPE(StepHelpBard, StepsToUnlock, questDef, progress)

    Shared<QuestDefinition> questDef;
    int progress = 0;

    bool IsCompleted() const override { return questDef->CurrentProgress() >= progress; }
};

} // namespace
