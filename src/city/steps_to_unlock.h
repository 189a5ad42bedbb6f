// Lines of the guides that tell how to unlock a class, a pet or an area. Nothing is kept: each looks at
// the account whenever a guide is shown. Its kinds are named by data files alone.
#pragma once

#include "engine/definition.h"
#include "engine/text/texts.h"

class StepsToUnlock : public Definition {
public:
    REFLECTED_TYPE(StepsToUnlock)

    LocalizedText description;

    virtual std::string Description() const { return description.Text(); }
    virtual bool IsCompleted() const { return true; }
};
