// The machine's loudspeaker. A thread of its own reads ahead and feeds it, so that neither a
// slow frame nor the loading of a scene is ever heard.
#pragma once

#include <atomic>
#include <memory>
#include <vector>

class SoundFile;

// A sound on its way to the ear. The game says what it wants; the speaker looks every few
// milliseconds. Who lets go of a voice lets it play to its end.
struct Voice {
    std::atomic<float> volume = 1, pitch = 1;
    std::atomic<float> side = 0; // from -1, left, to 1; stereo sounds have sides of their own
    std::atomic<bool> paused = false;
    std::atomic<bool> stopped = false; // fades out quickly
    bool lasting = false;              // music: never gives way to others
};

class Speaker {
public:
    static void Open(); // until then, and where there is no device, the game is silent
    static void Close();
    static void SetPaused(bool paused); // while the phone shows something else

    // One after the other without a gap; the last one loops when asked to. When too many sound
    // at once, the faintest gives way.
    static void Play(std::vector<const SoundFile*> files, bool loop, std::shared_ptr<Voice> voice, float from = 0);
};
