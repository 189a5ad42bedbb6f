// Plays sounds. When one ends is counted by the game's clock, not by the loudspeaker: a game
// without sound, or one that is played by a program, runs the same way.
#pragma once

#include "engine/component.h"
#include "engine/sound/audio_clip.h"

struct Voice;

enum class AudioBus { Effects, Music };
REFLECT_ENUM(AudioBus, Effects, Music)

class AudioSource : public Component {
public:
    REFLECT_TYPE(AudioSource, Component, clip, bus, volume, pitch, loop, spatialBlend)

    AudioClip clip;
    AudioBus bus = AudioBus::Effects;
    float volume = 1, pitch = 1; // may change at any time
    bool loop = false;           // as it is when it starts to play
    float spatialBlend = 0;      // 1: from the side on which the camera sees its object; 0: from everywhere

    void Play(float from = 0); // seconds into the clip; what it still played ends
    // One after the other without a gap: an intro and its loop. Only the last one loops.
    void PlaySequence(std::vector<AudioClip> clips, float from = 0);
    void Pause() { paused = true; }
    void Resume() { paused = false; }
    void Stop();

    bool IsPlaying() const { return !sequence.empty() && !paused; }
    float Position() const { return float(position); } // within the clip, in seconds

protected:
    void Update() override;
    void OnDisable() override { Stop(); }

private:
    void Tell();
    float Side() const; // from -1, left, to 1

    std::vector<AudioClip> sequence; // what it plays and what is left; empty once it has ended
    double position = 0, lastTime = 0;
    bool paused = false, loops = false;
    std::shared_ptr<Voice> voice;
};
