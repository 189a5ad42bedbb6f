// Several AudioClips of one sound; each playing picks one at random.
#pragma once

#include "engine/reflect.h"
#include "engine/sound/audio_clip.h"

struct AudioClipData {
    AudioClip audioClip;
    float pitchMax = 1, pitchMin = 1;
    float volumen = 1;

    REFLECTED(AudioClipData)
};

class RandomAudioClips {
public:
    std::vector<AudioClipData> audioClips;

    const AudioClipData* GetRandom() const; // none when there are no takes

    REFLECTED(RandomAudioClips)
};
