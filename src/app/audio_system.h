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
    static const AudioMaster* Master(); // as it sounds now; none without a system

protected:
    void Awake() override;
    void OnDestroy() override;

private:
    struct Subscriptor {
        const AudioContainer* container;
        Ref<AudioGroupMono> parent;
    };

    void LoadSounds();
    void UnloadSounds();
    void BuildGroup(const AudioGroup& group, AudioGroupMono& parent);
    void SetVolume(std::string_view groupName, float volume);

    Shared<AudioMaster> audioMaster;                  // as authored
    std::shared_ptr<AudioMaster> audioMasterInstance; // with the player's volumes
    std::map<std::string, AudioSystemEvents::OnPlay*, std::less<>> events;
    std::map<std::string, std::vector<Subscriptor>, std::less<>> eventSubscriptors; // built when first heard
    Ref<AudioGroupMono> root;
    std::vector<Ref<AudioSource>> audioSources;
    size_t currentAudioSourceIndex = 0;
};
