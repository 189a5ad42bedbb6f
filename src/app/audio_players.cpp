/*
 * Builds objects with sources out of the sound data and plays them. A call to play goes from a
 * group down to its containers, and a container decides by its data whether its clips sound
 * together, singly by chance, in sequence or only in silence. The built parts keep pointers to the
 * data and read it while they play, so the data must outlive them. Places of music that goes on
 * are kept outside the objects and thus survive them.
 */
#include "app/audio_players.h"

#include "engine/random.h"

REFLECTION_TYPE(AudioSfxMono, Component)
REFLECTION_TYPE(AudioContainerMono, Component)
REFLECTION_TYPE(AudioGroupMono, Component)

namespace {

float PitchOf(const AudioSfx& sfx) { return Chance::Range(sfx.pitchMin, sfx.pitchMax); }

// Where music that goes on was left: which of its clips, and how far into it. By the first clip, so that others who
// play the same take it up.
std::map<std::string, AudioContainerMono::Place> places;

// Notes of the scale that fits every piece: D E G A B, and up again.
constexpr float scale[]{1, 1.1225f, 1.3348f, 1.4983f, 1.6818f, 2, 2.2449f, 2.6697f};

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

// A source that still sounds isn't interrupted: a sibling plays the clip from its start and
// destroys itself afterwards.
void AudioSfxMono::Play(float from, float pitch) {
    if (source->IsPlaying()) {
        auto& copy = Build(*sfxData, source->bus, *GetObject().Parent());
        copy.source->volume = source->volume;
        // Build has already drawn a pitch by chance for the copy, so the note is multiplied onto
        // it.
        copy.source->pitch *= pitch;
        copy.StartTask(copy.PlayCopy());
        return;
    }
    source->pitch = PitchOf(*sfxData) * pitch;
    source->Play(from);
}

Task<> AudioSfxMono::PlayCopy() {
    source->Play();
    // A higher pitch ends sooner: 2 seconds at pitch 1.25 last 1.6.
    co_await UnscaledSeconds(sfxData->clip.Length() / source->pitch);
    GetObject().Destroy();
}

// Read anew each frame, so that a changed volume setting reaches sounds that are already playing.
void AudioSfxMono::Update() { source->volume = sfxData->volume; }

AudioContainerMono& AudioContainerMono::Build(const AudioContainer& container, AudioBus bus, Object& parent) {
    auto& object = *Object::Create(container.eventName, &parent);
    auto& mono = object.Add<AudioContainerMono>();
    mono.container = &container;
    for (auto& sfx : container.audioSfxs) mono.audioSfxMonos.push_back(&AudioSfxMono::Build(sfx, bus, object));
    return mono;
}

void AudioContainerMono::Play() {
    if (Clock::unscaledTime - lastTime < double(container->apart)) return;
    // Before lastTime is set, since NextPitch measures the pause since the previous play.
    float pitch = container->climbs ? NextPitch() : 1;
    lastTime = Clock::unscaledTime;
    if (container->playInSequence || container->inSilence > 0) {
        StopTask(sfxPlayingRoutine);
        sfxPlayingRoutine = StartRoutine(container->inSilence > 0 ? FillSilence() : PlayInSequence());
        return;
    }
    if (container->takes) return Chance::Of(audioSfxMonos)->Play(0, pitch);
    float from = PlaceLeft().position;
    for (auto& sfx : audioSfxMonos) sfx->Play(from, pitch);
}

float AudioContainerMono::NextPitch() {
    constexpr double longestPause = 0.35;
    constexpr size_t round = 2 * (std::size(scale) - 1);
    // With 8 notes a round has 14 steps: step 7 is the top note, step 8 gives index 6, step 13
    // index 1, and then it is 0 again. A pause of 0.35 seconds or more starts over at the lowest
    // note.
    step = Clock::unscaledTime - lastTime < longestPause ? (step + 1) % round : 0;
    return scale[std::min(step, round - step)];
}

Task<> AudioContainerMono::PlayInSequence() {
    auto [first, from] = PlaceLeft();
    if (container->playOnAwake) co_await NextFrame(); // the scene may want something else
    for (size_t i = first; i < audioSfxMonos.size() || container->repeats; i++) {
        auto& sfx = audioSfxMonos[i % audioSfxMonos.size()];
        // Only the first clip takes up the place that was left; the exchange makes those after it
        // start at 0.
        sfx->Play(std::exchange(from, 0.f));
        if (container->repeats) co_await NextFrame(); // even if no clip can be played
        // A looping clip holds the sequence for as long as its loop flag is set.
        co_await Until([&source = *sfx->source] { return !source.loop && !source.IsPlaying(); });
    }
}

Task<> AudioContainerMono::FillSilence() {
    for (double since = Clock::unscaledTime;;) {
        co_await Until([&] {
            // Each sound of another container restarts the wait, so the silence must be unbroken.
            if (IsOtherHeard()) since = Clock::unscaledTime;
            return Clock::unscaledTime - since > double(container->inSilence);
        });
        for (float from = PlaceLeft().position; auto& sfx : audioSfxMonos) sfx->Play(from);
        co_await Until([&] { return IsOtherHeard(); });
        KeepPlace();
        for (auto& sfx : audioSfxMonos) sfx->source->Stop();
    }
}

// Looks through the whole group that holds this container. Sources right below this object are its
// own, copies included, and don't count.
bool AudioContainerMono::IsOtherHeard() const {
    auto all = GetObject().Parent()->GetAllInChildren<AudioSource>();
    return std::ranges::any_of(
        all, [&](auto* source) { return source->IsPlaying() && source->GetObject().Parent() != &GetObject(); });
}

// Needs a container with at least one clip, as the first one's name is the key.
AudioContainerMono::Place AudioContainerMono::PlaceLeft() const {
    auto place = places.find(container->audioSfxs[0].clip.Name());
    return container->goesOn && place != places.end() ? place->second : Place{};
}

// Only a playing source has a place to keep, so this comes before the sources are stopped. If
// several play, the last in the list is kept.
void AudioContainerMono::KeepPlace() {
    if (!container->goesOn) return;
    for (size_t i = 0; i < audioSfxMonos.size(); i++)
        if (auto& sfx = audioSfxMonos[i]; sfx && sfx->source && sfx->source->IsPlaying())
            places[container->audioSfxs[0].clip.Name()] = {i, sfx->source->Position()};
}

void AudioContainerMono::Stop() {
    KeepPlace();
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
