#include "app/audio_players.h"

#include "engine/random.h"

REFLECTION_TYPE(AudioSfxMono, Component)
REFLECTION_TYPE(AudioContainerMono, Component)
REFLECTION_TYPE(AudioGroupMono, Component)

namespace {

float PitchOf(const AudioSfx& sfx) { return Chance::Range(sfx.pitchMin, sfx.pitchMax); }

} // namespace

AudioSfxMono& AudioSfxMono::Build(const AudioSfx& sfxData, AudioBus bus, Object& parent) {
    auto& object = *Object::Create(sfxData.clip.Name(), &parent);
    auto& source = object.Add<AudioSource>();
    source.clip = sfxData.clip;
    source.bus = bus;
    source.volume = sfxData.volume;
    source.pitch = PitchOf(sfxData);
    source.spatialBlend = sfxData.spatialSound;
    source.loop = sfxData.loop;
    auto& mono = object.Add<AudioSfxMono>();
    mono.source = &source;
    mono.sfxData = &sfxData;
    return mono;
}

void AudioSfxMono::Play() {
    if (source->IsPlaying()) {
        auto& copy = Build(*sfxData, source->bus, *GetObject().Parent());
        copy.source->volume = source->volume;
        copy.StartTask(copy.PlayCopy());
        return;
    }
    source->pitch = PitchOf(*sfxData);
    source->Play();
}

Task<> AudioSfxMono::PlayCopy() {
    source->Play();
    co_await UnscaledSeconds(sfxData->clip.Length() / source->pitch);
    GetObject().Destroy();
}

void AudioSfxMono::Update() { source->volume = sfxData->volume; }

AudioContainerMono& AudioContainerMono::Build(const AudioContainer& container, AudioBus bus, Object& parent) {
    auto& object = *Object::Create(container.eventName, &parent);
    auto& mono = object.Add<AudioContainerMono>();
    mono.playInSequence = container.playInSequence;
    for (auto& sfx : container.audioSfxs) mono.audioSfxMonos.push_back(&AudioSfxMono::Build(sfx, bus, object));
    return mono;
}

void AudioContainerMono::Play() {
    if (playInSequence) {
        StopTask(sfxPlayingRoutine);
        sfxPlayingRoutine = StartRoutine(PlayInSequence());
        return;
    }
    for (auto& sfx : audioSfxMonos) sfx->Play();
}

Task<> AudioContainerMono::PlayInSequence() {
    for (auto& sfx : audioSfxMonos) {
        sfx->Play();
        co_await Until([&source = *sfx->source] { return !source.loop && !source.IsPlaying(); });
    }
}

void AudioContainerMono::Stop() {
    for (auto& sfx : audioSfxMonos) sfx->source->Stop();
    StopTask(sfxPlayingRoutine);
}

void AudioGroupMono::Play() {
    for (auto& group : groups) group->Play();
    for (auto& container : containers) container->Play();
}

void AudioGroupMono::Stop() {
    for (auto& group : groups) group->Stop();
    for (auto& container : containers) container->Stop();
}
