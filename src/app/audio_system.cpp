/*
 * Turns event names into sounds and holds the player's volumes. Awake makes a working copy of the
 * authored data, whose volumes are scaled by the settings, while the original stays as the base
 * for the next change. A loaded scene gets a tree of groups from that copy: what plays on awake is
 * built and started, the rest is noted under its event names and built when one is first
 * triggered. Unloading takes down the tree and the listeners, but the known names stay.
 */
#include "app/audio_system.h"

#include "app/audio_players.h"
#include "core/game_manager.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(AudioSystem, Component, audioMaster)

namespace {

constexpr std::string_view sfxVolumeKey = "SFXVolume", bgmVolumeKey = "BGMVolume";
constexpr size_t directSources = 10;

const AudioGroup* Find(const std::vector<AudioGroup>& groups, std::string_view name) {
    auto found = std::find_if(groups.begin(), groups.end(), [&](auto& group) { return group.name == name; });
    return found == groups.end() ? nullptr : &*found;
}

// What is heard of a part is its own volume times those of all that it lies in.
void ApplyVolume(AudioContainer& container, const AudioContainer& authored, float share) {
    // The two lists match index by index, as one is a copy of the other. With a share of 0.4, a
    // container of 0.5 and a clip of 0.5, the clip gets 0.1.
    container.volume = share * authored.volume;
    for (size_t i = 0; i < container.audioSfxs.size(); i++)
        container.audioSfxs[i].volume = authored.audioSfxs[i].volume * std::clamp(container.volume, 0.f, 1.f);
}
// Always starts from the authored value, so repeated changes don't pile up. What is passed down is
// held to 0 to 1, even if a group is authored louder.
void ApplyVolume(AudioGroup& group, const AudioGroup& authored, float share) {
    group.volume = authored.volume * share;
    float below = std::clamp(group.volume, 0.f, 1.f);
    for (size_t i = 0; i < group.audioGroups.size(); i++)
        ApplyVolume(group.audioGroups[i], authored.audioGroups[i], below);
    for (size_t i = 0; i < group.audioContainers.size(); i++)
        ApplyVolume(group.audioContainers[i], authored.audioContainers[i], below);
}

// A container that names zones is silent while there is no game or no current zone.
bool IsHeardHere(const AudioContainer& container, int sceneIndex) {
    if (container.playOnAwake && container.sceneIndex != sceneIndex) return false;
    if (container.zones.empty()) return true;
    auto* game = GameManager::Instance();
    auto zone = game ? game->CurrentZoneDefinition() : nullptr;
    return zone && zone->zoneName.starts_with(container.zones);
}

void Collect(const AudioContainerMono& container, std::vector<AudioSource*>& sources) {
    for (auto& sfx : container.audioSfxMonos) sources.push_back(sfx->source.Get());
}

} // namespace

void AudioSystem::Awake() {
    // A second system destroys itself here, before it makes sources or listens to anything.
    if (!ClaimInstance(this)) return GetObject().Destroy();
    GetObject().SurviveSceneChanges();
    if (!Get<AudioGroupMono>()) GetObject().Add<AudioGroupMono>();

    auto& pool = *Object::Create("AudioSources");
    pool.SurviveSceneChanges();
    for (size_t i = 0; i < directSources; i++) audioSources.emplace_back(&pool.Add<AudioSource>());

    // Must stand before the volumes are applied below, since SetVolume writes into this copy.
    audioMasterInstance = Copy(*audioMaster);
    // Makes an empty event for each name; TriggerEvent only looks names up and never adds one.
    for (auto& name : audioMaster->AudioEventNames()) events[name];
    ChangeSFXVolumen(CurrentSFXVolume());
    ChangeBGMVolumen(CurrentBGMVolume());

    Scenes::OnLoaded.Add(this, &AudioSystem::LoadSounds);
    Scenes::OnUnloaded.Add(this, &AudioSystem::UnloadSounds);
    Selectable::OnRefused.Add(this, [] { TriggerEvent("OnRefused"); });
    // A button with a sound of its own names it. One without gets the usual click, unless a known
    // event was already triggered in the same frame.
    Button::OnSound.Add(this, [this](const std::string& eventName) {
        if (!eventName.empty()) TriggerEvent(eventName);
        else if (lastHeard != Clock::frame) TriggerButtonSFX();
    });
}

void AudioSystem::LoadSounds(Scenes::Info scene) {
    if (scene.index == startingScene) return;
    for (auto& group : audioMasterInstance->audioGroups) LoadGroup(group, *Get<AudioGroupMono>(), scene.index);
}

void AudioSystem::LoadGroup(const AudioGroup& group, AudioGroupMono& parent, int sceneIndex) {
    auto& mono = Object::Create(group.name, &parent.GetObject())->Add<AudioGroupMono>();
    // Everything below "Music" inherits its bus; other groups take that of their parent.
    mono.bus = group.name == "Music" ? AudioBus::Music : parent.bus;
    parent.groups.emplace_back(&mono);
    for (auto& below : group.audioGroups) LoadGroup(below, mono, sceneIndex);
    std::set<std::string_view> heard;
    for (auto& container : group.audioContainers) {
        // The name is claimed only by a container that is heard here, so one meant for another
        // zone doesn't block a later one of the same name.
        if (!IsHeardHere(container, sceneIndex) || !heard.insert(container.eventName).second) continue;
        if (!container.playOnAwake) {
            for (auto& name : container.subscribedEvents) eventSubscriptors[name].push_back({&container, &mono});
        } else {
            auto& built = AudioContainerMono::Build(container, mono.bus, mono.GetObject());
            mono.containers.emplace_back(&built);
            built.Play();
        }
    }
}

void AudioSystem::UnloadSounds(Scenes::Info scene) {
    if (scene.index == startingScene) return;
    // Listeners go first, and with them the notes of what is still to be built, as both refer to
    // objects that are destroyed below.
    for (auto& [name, event] : events) event.Clear();
    eventSubscriptors.clear();
    // At once: the next scene's music may be the same, and goes on from there.
    for (auto* container : GetObject().GetAllInChildren<AudioContainerMono>()) container->Stop();
    GetObject().DestroyChildren();
    Need<AudioGroupMono>().groups.clear();
}

void AudioSystem::TriggerEvent(std::string_view eventName) {
    auto* system = Instance();
    if (!system || !system->IsEnabled()) return;
    auto event = system->events.find(eventName);
    if (event == system->events.end()) return;
    system->lastHeard = Clock::frame;
    // Taking the entry out makes sure that these containers are built once in a scene; later
    // triggers find them as listeners and go straight to Raise.
    auto waiting = system->eventSubscriptors.extract(event->first);
    if (waiting)
        for (auto& [container, parent] : waiting.mapped())
            event->second.Add(&AudioContainerMono::Build(*container, parent->bus, parent->GetObject()),
                              &AudioContainerMono::Play);
    event->second.Raise();
}

AudioSource* AudioSystem::Play(const AudioClip& audioClip, float volumen, float pitch, bool loop) {
    auto* system = Instance();
    if (!system || !system->IsEnabled()) return nullptr;
    auto& source = *system->audioSources[system->currentAudioSourceIndex];
    // The turn moves on whether or not a source has finished, so the eleventh call takes over the
    // first one's source.
    system->currentAudioSourceIndex = (system->currentAudioSourceIndex + 1) % directSources;
    source.clip = audioClip;
    // Worked out once, at the start: a later change of the setting doesn't reach this sound,
    // unlike those of the tree.
    source.volume = CurrentSFXVolume() * volumen;
    source.pitch = pitch;
    source.loop = loop;
    source.Play();
    return &source;
}

// The path is made of object names, which are group names and the containers' event names. A
// container that hasn't been built yet isn't found.
void AudioSystem::Stop(std::string_view audioPath) {
    auto* found = Instance() ? Instance()->GetObject().Find(audioPath) : nullptr;
    if (!found) return;
    if (auto* group = found->Get<AudioGroupMono>()) group->Stop();
    if (auto* container = found->Get<AudioContainerMono>()) container->Stop();
}

// For a group this gives the sources of its own containers and of the groups right below it, but
// none deeper.
std::vector<AudioSource*> AudioSystem::GetAllAudioSources(std::string_view audioPath) {
    std::vector<AudioSource*> sources;
    auto* found = Instance() ? Instance()->GetObject().Find(audioPath) : nullptr;
    if (!found) return sources;
    if (auto* group = found->Get<AudioGroupMono>()) {
        for (auto& container : group->containers) Collect(*container, sources);
        for (auto& below : group->groups)
            for (auto& container : below->containers) Collect(*container, sources);
    } else if (auto* container = found->Get<AudioContainerMono>()) {
        container->Stop();
        Collect(*container, sources);
    }
    return sources;
}

float AudioSystem::CurrentSFXVolume() { return Preferences::GetFloat(sfxVolumeKey, 1); }
float AudioSystem::CurrentBGMVolume() { return Preferences::GetFloat(bgmVolumeKey, 1); }

// The setting is stored even without a system, and Awake applies it when one appears.
void AudioSystem::ChangeSFXVolumen(float volume) {
    Preferences::SetFloat(sfxVolumeKey, std::clamp(volume, 0.f, 1.f));
    SetVolume("SoundEffects", volume);
}
void AudioSystem::ChangeBGMVolumen(float volume) {
    Preferences::SetFloat(bgmVolumeKey, std::clamp(volume, 0.f, 1.f));
    SetVolume("Music", volume);
}

void AudioSystem::SetVolume(std::string_view groupName, float volume) {
    auto* system = Instance();
    auto* authored = system ? Find(system->audioMaster->audioGroups, groupName) : nullptr;
    if (!authored) return;
    // The position in the authored list serves for the copy too, as both have the same order.
    // Players of the tree point into the copy and pick up the new volume in their next Update.
    auto index = authored - system->audioMaster->audioGroups.data();
    ApplyVolume(system->audioMasterInstance->audioGroups[size_t(index)], *authored, std::clamp(volume, 0.f, 1.f));
}
