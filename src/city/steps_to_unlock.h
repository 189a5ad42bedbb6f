// Lines of the guides that tell how to unlock a class, a pet or an area.
#pragma once

#include "engine/definition.h"
#include "engine/text/texts.h"

class PetScriptable;
class QuestDefinition;
class TownHallUpgradeScriptable;
class ZoneDefinition;

class StepsToUnlock : public Definition {
public:
    REFLECTED_TYPE(StepsToUnlock)

    LocalizedText description;

    virtual std::string Description() const { return description.Text(); }
    virtual bool IsCompleted() const { return true; }
};
