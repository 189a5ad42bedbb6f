// What plays the sounds of one scene: a tree of groups, their containers and the clips in these.
#pragma once

#include "app/audio_master.h"
#include "engine/object.h"
#include "engine/sound/audio_source.h"

class AudioSfxMono : public Component {
public:
    REFLECTED_TYPE(AudioSfxMono)

    static AudioSfxMono& Build(const AudioSfx& sfxData, AudioBus bus, Object& parent);

    Ref<AudioSource> source;

    void Play(float from = 0, float pitch = 1); // once more beside itself while it still sounds

protected:
    void Update() override;

private:
    Task<> PlayCopy();

    const AudioSfx* sfxData = nullptr;
};

class AudioContainerMono : public Component {
public:
    REFLECTED_TYPE(AudioContainerMono)

    static AudioContainerMono& Build(const AudioContainer& container, AudioBus bus, Object& parent);

    std::vector<Ref<AudioSfxMono>> audioSfxMonos;

    void Play();
    void Stop();

    struct Place {
        size_t clip = 0;
        float position = 0;
    };

private:
    Task<> PlayInSequence();
    Task<> FillSilence(); // whenever the others of its group have been silent for a while, until one of them begins
    bool IsOtherHeard() const;
    Place PlaceLeft() const;
    void KeepPlace();
    float NextPitch(); // of a sound that climbs

    const AudioContainer* container = nullptr;
    double lastTime = -1000;
    size_t step = 0;
    TaskHandle sfxPlayingRoutine;
};

class AudioGroupMono : public Component {
public:
    REFLECTED_TYPE(AudioGroupMono)

    AudioBus bus = AudioBus::Effects;
    std::vector<Ref<AudioGroupMono>> groups;
    std::vector<Ref<AudioContainerMono>> containers;

    void Play();
    void Stop();
};
