// The face of a slime: eyes and mouth that show its mood. Animations set it.
#pragma once

#include "engine/object.h"

enum class Mood { Calm, Happy, Fierce, Surprised, Hurt, Dazed };
REFLECT_ENUM(Mood, Calm, Happy, Fierce, Surprised, Hurt, Dazed)

class Face : public Component {
public:
    REFLECTED_TYPE(Face)

    Mood mood = Mood::Calm;
    Ref<Object> eyes, mouth; // each with a picture of any kind
    std::string skin;        // "skin-body_01": a body with eyes of its own, as far as it has them
    bool fierce = false;     // wherever it would be calm; animations leave this alone

    void Changed() override;

protected:
    void Awake() override { Changed(); }
};
