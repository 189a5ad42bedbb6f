// Plays a named sound or piece of music whenever its object appears.
#pragma once

#include "engine/component.h"

class AudioEventTrigger : public Component {
public:
    REFLECTED_TYPE(AudioEventTrigger)

    std::string eventName;

protected:
    void OnEnable() override;

private:
    Task<> Trigger();
};
