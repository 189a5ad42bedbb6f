// The sounds of an attack, at their moments in its animation.
#pragma once

#include "app/random_audio_clips.h"
#include "engine/definition.h"

class AnimationClip;

// The moments of a clip at which something is to be heard.
class AnimationEvents : public Definition {
public:
    Shared<AnimationClip> animClip;
    std::vector<float> timeInSeconds;

    REFLECTED_TYPE(AnimationEvents)
};

class AnimationSoundEvent : public Definition {
public:
    Shared<AnimationEvents> animationEvents;
    std::vector<RandomAudioClips> audioClips; // one for each moment

    REFLECTED_TYPE(AnimationSoundEvent)
};
