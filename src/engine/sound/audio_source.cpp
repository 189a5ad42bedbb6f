/*
 * Plays clips one after the other and follows them twice: position counts by the unscaled clock
 * and decides when a clip has ended, while a shared Voice carries the settings to the speaker.
 * Update moves the position on, drops finished clips and passes changes on through Tell.
 */
#include "engine/sound/audio_source.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/sound/sound_file.h"
#include "engine/sound/speaker.h"

void AudioSource::Play(float from) { PlaySequence({clip}, from); }

void AudioSource::PlaySequence(std::vector<AudioClip> clips, float from) {
    Stop();
    // A clip of length 0 would keep the loop in Update from ever ending.
    std::erase_if(clips, [](auto& one) { return one.Length() == 0; });
    if (clips.empty() || !IsActive()) return;
    std::vector<const SoundFile*> files;
    for (auto& one : clips) {
        files.push_back(one.file);
        if (one.file->GetFormat() != files[0]->GetFormat())
            throw std::invalid_argument("sounds of different formats in one sequence");
    }

    sequence = std::move(clips);
    clip = sequence[0];
    position = double(from);
    lastTime = Clock::unscaledTime;
    paused = false;
    loops = loop;
    voice = std::make_shared<Voice>();
    voice->lasting = bus == AudioBus::Music;
    Tell();
    Speaker::Play(std::move(files), loop, voice, from);
}

void AudioSource::Stop() {
    if (voice) voice->stopped = true;
    voice = nullptr;
    sequence.clear();
    position = 0;
}

void AudioSource::Update() {
    // The time is taken during a pause too, so that it isn't made up for afterwards.
    double elapsed = Clock::unscaledTime - std::exchange(lastTime, Clock::unscaledTime);
    if (sequence.empty()) return;
    Tell();
    if (!paused) position += elapsed * double(pitch);
    // With clips of 2 and 5 seconds and a position of 2.5, the first goes and 0.5 is left for the
    // second. A continue still subtracts the length, which is how a loop starts over.
    for (double length; position >= (length = double(sequence[0].Length())); position -= length) {
        if (sequence.size() == 1 && loops) continue;
        sequence.erase(sequence.begin());
        if (sequence.empty()) {
            voice = nullptr; // not stopped: the ear is a little behind
            position = 0;
            return;
        }
        clip = sequence[0];
    }
}

void AudioSource::Tell() {
    voice->volume = volume;
    voice->pitch = pitch;
    voice->side = Side();
    voice->paused = paused;
}

float AudioSource::Side() const {
    auto* camera = spatialBlend > 0 ? Camera::Main() : nullptr;
    if (!camera) return 0;
    float place = camera->ToScreen(GetTransform().Position()).x / Screen::Size().x;
    // At three quarters of the width, 0.75 becomes 0.5; a blend of 0.5 makes that 0.25.
    return std::clamp(place * 2 - 1, -1.f, 1.f) * spatialBlend;
}
