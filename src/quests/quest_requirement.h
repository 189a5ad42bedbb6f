// What must have happened before the tavern offers a quest. Data files name the kinds.
#pragma once

#include "engine/definition.h"

class QuestRequirement : public Definition {
public:
    REFLECTED_TYPE(QuestRequirement)
    virtual bool RequirementFulfilled() const { return true; }
};
