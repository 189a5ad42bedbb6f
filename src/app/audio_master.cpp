/*
 * Registers the fields of the sound data for reflection, gathers the event names out of the nested
 * groups, and picks clips by chance.
 */
#include "app/audio_master.h"
#include "app/animation_sound_event.h"
#include "engine/motion/animation_clip.h"
#include "engine/random.h"

REFLECTION(AudioSfx, void, clip, volume, pitchMax, pitchMin, spatialSound, loop)
REFLECTION(AudioContainer, void, eventName, volume, playOnAwake, playInSequence, repeats, sceneIndex, inSilence, zones,
           goesOn, apart, takes, climbs, audioSfxs, subscribedEvents)
REFLECTION(AudioGroup, void, name, volume, audioContainers, audioGroups)
REFLECTION_TYPE(AudioMaster, Definition, audioGroups)
REFLECTION(AudioClipData, void, audioClip, pitchMax, pitchMin, volumen)
REFLECTION(RandomAudioClips, void, audioClips)
REFLECTION_TYPE(AnimationEvents, Definition, animClip, timeInSeconds)
REFLECTION_TYPE(AnimationSoundEvent, Definition, animationEvents, audioClips)

namespace {

// Goes down through groups within groups; a name that several containers subscribe to stays in the
// set once.
void CollectEvents(const std::vector<AudioGroup>& groups, std::set<std::string>& names) {
    for (auto& group : groups) {
        for (auto& container : group.audioContainers)
            names.insert(container.subscribedEvents.begin(), container.subscribedEvents.end());
        CollectEvents(group.audioGroups, names);
    }
}

} // namespace

// AudioSystem makes one event for each of these names, and a name outside the set plays nothing
// there.
std::set<std::string> AudioMaster::AudioEventNames() const {
    std::set<std::string> names;
    CollectEvents(audioGroups, names);
    return names;
}

// Null if there are no clips. Otherwise the pointer leads into audioClips, so it holds only until
// that list changes.
const AudioClipData* RandomAudioClips::GetRandom() const {
    return audioClips.empty() ? nullptr : &Chance::Of(audioClips);
}
