// Every sound that the game asks for by name, with its clips and how loud they are.
#pragma once

#include <set>

#include "engine/definition.h"
#include "engine/sound/audio_clip.h"

struct AudioSfx {
    AudioClip clip;
    float volume = 0.5f;
    float pitchMax = 1, pitchMin = 1;
    float spatialSound = 0; // 1: heard from where it is
    bool loop = false;

    REFLECTED(AudioSfx)
};

// Clips that are played together or one after the other.
struct AudioContainer {
    std::string eventName; // of its object, the last part of its path
    float volume = 0.5f;
    bool playOnAwake = false; // starts by itself in one scene
    bool playInSequence = false;
    bool repeats = false; // a sequence begins anew after its last clip
    int sceneIndex = -1;  // of that scene
    float inSilence = 0;  // seconds without other music after which it begins; it ends as soon as there is any
    std::string zones; // how the names of those begin where it is heard; of containers with one name only the first is
    bool goesOn = false; // from where it was left when it plays again, in another scene too
    float apart = 0;     // seconds that must pass before it is heard again
    bool takes = false;  // one of its clips at a time, by chance
    bool climbs = false; // up the scale and down again, as long as it is heard again and again
    std::vector<AudioSfx> audioSfxs;
    std::vector<std::string> subscribedEvents; // that play it

    REFLECTED(AudioContainer)
};

struct AudioGroup {
    std::string name;
    float volume = 0.5f;
    std::vector<AudioContainer> audioContainers;
    std::vector<AudioGroup> audioGroups;

    REFLECTED(AudioGroup)
};

class AudioMaster : public Definition {
public:
    std::vector<AudioGroup> audioGroups; // "SoundEffects" and "Music"

    std::set<std::string> AudioEventNames() const; // that play anything

    REFLECTED_TYPE(AudioMaster)
};
