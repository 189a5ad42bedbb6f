/*
 * Plays voices through OpenAL on a thread of its own. Speaker::Play puts a Playing into
 * shared.arrived; Run moves it to its own list, where Step fills its buffers, queues them and
 * fades it until it is over. Callers reach a voice that is already playing through the atomic
 * fields of its Voice. Play does nothing before Open, and Close waits until the thread has ended.
 */
#include "engine/sound/speaker.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <list>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include "engine/log.h"
#include "engine/sound/sound_file.h"

namespace {

using namespace std::chrono_literals;

constexpr auto pace = 10ms;
constexpr float shortFade = 0.05f, longFade = 0.3f;
constexpr float bufferTime = 0.15f;
constexpr int bufferCount = 6; // nearly a second ahead
constexpr int mostVoices = 32;
constexpr size_t softStart = 256; // samples: music begins within the ring of its last bar, and would click

// What the speaker's thread makes of a voice.
class Playing {
public:
    Playing(std::vector<const SoundFile*> files, bool loop, float from, std::shared_ptr<Voice> voice)
        : voice(std::move(voice)), reader(std::move(files), loop, from), fade(from > 0 ? 0 : 1) {}
    Playing(const Playing&) = delete;
    ~Playing() { LeaveMachine(); }

    // The next step takes up a place on the machine that is there then.
    void LeaveMachine() {
        // A voice that never had a step has no source, and nothing to give back. Otherwise the
        // order matters: OpenAL refuses to delete buffers that are still attached to a source. The
        // context they were made in must still be current.
        if (!source) return;
        alSourceStop(source);
        alSourcei(source, AL_BUFFER, 0);
        alDeleteSources(1, &source);
        alDeleteBuffers(bufferCount, buffers);
        source = 0;
    }

    // Unlike the other fields of Voice this one isn't atomic, so it must be set before Play.
    bool IsLasting() const { return voice->lasting; }
    bool GivesWay() const { return givesWay || voice->stopped; }
    void GiveWay() { givesWay = true; }
    float Loudness() const { return voice->lasting ? INFINITY : voice->volume.load(); }

    // Answers whether it is over.
    bool Step(float seconds) {
        if (!source) Prepare();
        alSourcef(source, AL_GAIN, voice->volume * std::max(fade, 0.f));
        // fade runs from 1 down to -1, and below 0 the gain stays 0. With a short fade a step of
        // 10 ms takes off 0.2: five steps to silence and about five more until the voice ends. It
        // follows the clock and not the samples, so a paused voice that is stopped ends as well.
        float change = seconds / (voice->lasting ? longFade : shortFade);
        fade = GivesWay() ? fade - change : std::min(fade + change, 1.f);
        if (fade < -1) return true; // after a moment of silence
        alSourcef(source, AL_PITCH, std::max(voice->pitch.load(), 0.01f));
        ALint used = 0, queued = 0, state = 0;
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &used);
        // Buffers that have been played join the spare ones at the end of the list, where the loop
        // below takes them first.
        spare.resize(spare.size() + size_t(used));
        alSourceUnqueueBuffers(source, used, spare.data() + spare.size() - size_t(used));
        // Two at a time: a new sound starts at once and gets ahead later.
        for (int i = 0; i < 2 && !spare.empty() && Fill(spare.back()); i++) spare.pop_back();

        alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        if (voice->paused && state == AL_PLAYING) alSourcePause(source);
        // This starts a new voice, continues a paused one, and restarts a source that stopped
        // because its buffers ran out before they were refilled.
        if (!voice->paused && state != AL_PLAYING) alSourcePlay(source);
        // Nothing is queued only when the reader had nothing more to give and all buffers have
        // been played.
        return queued == 0;
    }

private:
    void Prepare() {
        alGenSources(1, &source);
        alGenBuffers(bufferCount, buffers);
        spare.assign(buffers, buffers + bufferCount);
    }

    bool Fill(ALuint buffer) {
        auto [channels, rate] = reader.GetFormat();
        size_t room = size_t(float(rate) * bufferTime);
        // Room for two channels even if the file has one: Spread widens it in place. At a rate of
        // 44100 a buffer holds 6615 frames.
        std::vector<float> samples(room * 2);
        size_t frames = reader.Read(samples.data(), room);
        if (frames == 0) return false;
        if (channels == 1) Spread(samples, frames);
        // The first frame is multiplied by 0, frame 128 by 0.5, and from frame 256 on they are
        // left alone.
        if (std::exchange(fresh, false) && voice->lasting)
            for (size_t i = 0; i < std::min(frames, softStart) * 2; i++) samples[i] *= float(i / 2) / float(softStart);
        alBufferData(buffer, AL_FORMAT_STEREO_FLOAT32, samples.data(), ALsizei(frames * 2 * sizeof(float)), rate);
        alSourceQueueBuffers(source, 1, &buffer);
        return true;
    }

    // The same in both ears, so that it is as loud as written; less in the one that it is turned away from.
    void Spread(std::vector<float>& samples, size_t frames) const {
        // A side of 0.5 gives 0.5 on the left and 1 on the right. It is worked into the samples,
        // so a change is heard only after the buffers already queued, while volume and pitch
        // change with the next step.
        float side = voice->side, left = std::min(1 - side, 1.f), right = std::min(1 + side, 1.f);
        // From the back, as frame i is written to places 2i and 2i + 1, which would overwrite
        // samples not yet read if it went forwards.
        for (size_t i = frames; i-- > 0;) {
            float sample = samples[i];
            samples[i * 2] = sample * left;
            samples[i * 2 + 1] = sample * right;
        }
    }

    std::shared_ptr<Voice> voice;
    SoundReader reader;
    float fade; // what is taken up in the middle comes in gently
    bool givesWay = false, fresh = true;
    ALuint source = 0, buffers[bufferCount];
    std::vector<ALuint> spare; // those that wait to be filled
};

using Voices = std::list<Playing>;

void MakeRoom(Voices& voices) {
    auto heard = std::count_if(voices.begin(), voices.end(), [](auto& one) { return !one.GivesWay(); });
    for (; heard > mostVoices; heard--)
        std::min_element(voices.begin(), voices.end(), [](auto& a, auto& b) {
            // Voices already giving way sort last, so each round picks a new one: with 35 heard,
            // the three faintest go. Among equals it is the one that came first. Lasting voices
            // count as infinitely loud.
            return a.GivesWay() != b.GivesWay() ? b.GivesWay() : a.Loudness() < b.Loudness();
        })->GiveWay();
}

// What the game and the speaker's thread share.
struct Shared {
    std::mutex mutex;
    std::condition_variable wake;
    Voices arrived;
    bool open = false, paused = false, noDevice = false;
    std::thread thread;

    // A std::thread that is destroyed before it is joined ends the whole program.
    ~Shared() { Speaker::Close(); }
} shared;

class Machine {
public:
    Machine() { alcMakeContextCurrent(context); }
    ~Machine() {
        alcMakeContextCurrent(nullptr);
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
    }
    bool Works() const { return context; }
    // Without a device this is false too, which makes Run try to open one again.
    bool IsConnected() const {
        ALCint connected = ALC_FALSE;
        if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
        return connected;
    }
    void Pause() { alcDevicePauseSOFT(device); }
    void Resume() { alcDeviceResumeSOFT(device); }

private:
    // Many sounds at once are turned down for a moment instead of being cut off.
    static constexpr ALCint limited[]{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, limited) : nullptr;
    template <class T> T Function(const char* name) const {
        return reinterpret_cast<T>(alcGetProcAddress(device, name));
    }
    LPALCDEVICEPAUSESOFT alcDevicePauseSOFT = Function<LPALCDEVICEPAUSESOFT>("alcDevicePauseSOFT");
    LPALCDEVICERESUMESOFT alcDeviceResumeSOFT = Function<LPALCDEVICERESUMESOFT>("alcDeviceResumeSOFT");
};

void Run() {
    std::optional<Machine> machine(std::in_place);
    Voices voices; // after the machine: they end first
    auto last = std::chrono::steady_clock::now();
    std::unique_lock lock(shared.mutex);
    shared.noDevice = !machine->Works();
    while (shared.open && !shared.noDevice) {
        auto news = [] { return !shared.open || shared.paused || !shared.arrived.empty(); };
        // With no voices there is nothing to feed, so the thread sleeps until there is news
        // instead of waking every 10 ms.
        if (voices.empty()) shared.wake.wait(lock, news);
        else shared.wake.wait_for(lock, pace, news);
        if (shared.paused) {
            machine->Pause();
            shared.wake.wait(lock, [] { return !shared.open || !shared.paused; });
            machine->Resume();
        }
        // Splicing hands over the list's nodes without copying or moving a Playing. The lock is
        // then let go, so that Play needn't wait while files are read and decoded.
        voices.splice(voices.end(), shared.arrived);
        lock.unlock();

        if (!machine->IsConnected()) { // a headset was unplugged: on with what is there now
            // Before the new machine: emplace destroys the old context, to which their sources and
            // buffers belong.
            for (auto& playing : voices) playing.LeaveMachine();
            machine.emplace();
        }
        bool silent = !machine->Works();
        auto now = std::chrono::steady_clock::now();
        // After a long wait the real time would finish a fade in one jump. At most 20 ms count,
        // which is 0.4 of a short fade.
        auto passed = std::min<std::chrono::duration<float>>(now - std::exchange(last, now), pace * 2);
        MakeRoom(voices);
        voices.remove_if([&](Playing& playing) {
            // Without a machine short sounds are dropped, while music is kept and goes on once a
            // device is found.
            return silent ? playing.GivesWay() || !playing.IsLasting() : playing.Step(passed.count());
        });
        lock.lock();
        // Looks for a device about once a second; only Close cuts the wait short.
        if (silent) shared.wake.wait_for(lock, 1s, [] { return !shared.open; });
    }
    shared.arrived.clear();
}

} // namespace

void Speaker::Open() {
    if (std::exchange(shared.open, true)) return;
    shared.paused = shared.noDevice = false;
    shared.thread = std::thread(Run);
}

void Speaker::Close() {
    {
        std::lock_guard lock(shared.mutex);
        // The lock ends with this block: Run needs the mutex to see that open is false, and
        // joining while holding it would never end.
        if (!std::exchange(shared.open, false)) return;
    }
    shared.wake.notify_one();
    shared.thread.join();
}

void Speaker::SetPaused(bool paused) {
    std::lock_guard lock(shared.mutex);
    shared.paused = paused;
    shared.wake.notify_one();
}

void Speaker::Play(std::vector<const SoundFile*> files, bool loop, std::shared_ptr<Voice> voice, float from) {
    std::lock_guard lock(shared.mutex);
    if (!shared.open) return;
    if (shared.noDevice) {
        static bool told = false;
        if (!std::exchange(told, true)) Log::Warning("no sound device: the game is silent");
        return;
    }
    // Opens no file and calls no OpenAL: both wait for the first step on the speaker's thread.
    shared.arrived.emplace_back(std::move(files), loop, from, std::move(voice));
    shared.wake.notify_one();
}
