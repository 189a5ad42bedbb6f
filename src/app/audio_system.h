// Plays the game's sounds by the names of their events, and each scene's music.
//
//     AudioSystem::TriggerEvent("OnButtonPressed");
//
// All of it may be called at any time: without a system, as in a test, nothing is heard.
#pragma once

#include "app/audio_master.h"
#include "engine/scenes.h"

class AudioGroupMono;
class AudioSource;

namespace AudioSystemEvents {
using OnPlay = Event<>;
}

class AudioSystem : public Component, public Single<AudioSystem> {
public:
    REFLECTED_TYPE(AudioSystem)

    static void TriggerEvent(std::string_view eventName); // nothing for a name that isn't known
    static void TriggerButtonSFX() { TriggerEvent("OnButtonPressed"); }
    // A clip by itself, on one of ten sources that take turns. None without a system.
    static AudioSource* Play(const AudioClip& audioClip, float volumen, float pitch, bool loop);
    static void Stop(std::string_view audioPath); // of a group or container: "Music/Battle"
    static std::vector<AudioSource*> GetAllAudioSources(std::string_view audioPath);

    // The player's settings, from 0 to 1.
    static float CurrentSFXVolume();
    static float CurrentBGMVolume();
    static void ChangeSFXVolumen(float volume);
    static void ChangeBGMVolumen(float volume);

protected:
    void Awake() override;

private:
    static constexpr int startingScene = 0; // has no sounds

    struct Subscriptor {
        const AudioContainer* container;
        Ref<AudioGroupMono> parent;
    };

    void LoadSounds(Scenes::Info scene);
    void UnloadSounds(Scenes::Info scene);
    void LoadGroup(const AudioGroup& group, AudioGroupMono& parent, int sceneIndex);
    static void SetVolume(std::string_view groupName, float volume);

    Shared<AudioMaster> audioMaster;                  // as authored
    std::shared_ptr<AudioMaster> audioMasterInstance; // with the player's volumes
    std::map<std::string, AudioSystemEvents::OnPlay, std::less<>> events;
    std::map<std::string, std::vector<Subscriptor>, std::less<>> eventSubscriptors; // built when first heard
    std::vector<Ref<AudioSource>> audioSources;
    size_t currentAudioSourceIndex = 0;
    long lastHeard = -1; // the frame of the last event: a click that nothing answers sounds like any button
};
