// The staff of a bard: three places for notes, each made of an energy that was dropped there.
#pragma once

#include "classes/skill_energy_input.h"
#include "core/common_types.h"
#include "engine/motion/tween.h"

class BardSkill;
class CanvasGroup;
class Graphic;
struct OnBardSongPlayEvent;

// One note. Each colour has its own height on the staff.
class BardSkillNote : public Component {
public:
    REFLECTED_TYPE(BardSkillNote)

    void Active(bool active, EnergyType type);
    void Proyect(EnergyType type); // pale, of the energy that hovers
    void NoteReady();
    void ProyectReadyToUse(bool proyecting); // the song would be played
    void TriggerNote(float delay, int chord);
    bool IsPlaying() const { return playing.IsPlaying(); }

private:
    void TurnOff();
    void StopTweens();
    void ShowColour(EnergyType type);

    Ref<CanvasGroup> canvasGroup;
    std::vector<Ref<Graphic>> noteImages;
    std::vector<Ref<Object>> notePositions; // by EnergyType
    Ref<Object> NoteView;                   // what moves
    EnergyType colorType = EnergyType::None;
    Tween playing;
};

class BardSkillUIEnergyView : public Component {
public:
    REFLECTED_TYPE(BardSkillUIEnergyView)

    void TurnOff() { note->Active(false, EnergyType::None); }
    void Project(EnergyType type) { note->Proyect(type); }
    void Active(EnergyType type) { note->Active(true, type); }
    void ReadyToPlay() { note->NoteReady(); }
    void ProyectReadyToPlay(bool proyecting) { note->ProyectReadyToUse(proyecting); }
    void Play(float delay, int cost) { note->TriggerNote(delay, cost); }
    bool IsPlaying() const { return note->IsPlaying(); }

protected:
    void Start() override;

private:
    Ref<BardSkillNote> note;
};

class BardSkillUIInput : public SkillEnergyInput {
public:
    REFLECTED_TYPE(BardSkillUIInput)

    Event<> OnSkillCharged; // a note has landed
    bool CanBeUsed = true;  // not while energies fly in for a song

    void Setup(Character& host) override;
    void ClearEnergies() override;
    void ProjectEnergy(Energy* energy) override;
    bool AddEnergy(Energy* energy, bool forcedAnimation) override;
    void SetPulse(bool on);

protected:
    void OnDestroy() override;
    bool HasRoom() const override { return currentIndex < notes; }
    void Tell(Energy& energy) override;
    void AfterConsumed(bool flown) override;
    void OnTakenBack() override;

private:
    static constexpr int notes = 3;

    BardSkill* Skill() const;
    BardSkillUIEnergyView* View(int index) const;
    void PlaySong(const OnBardSongPlayEvent& event);
    void WillItemActivate(bool willActivate);
    void OnExhausted(bool exhausted);
    void TurnOffEnergyProyection();

    std::vector<Ref<BardSkillUIEnergyView>> energiesViews;
    int currentIndex = 0; // the next free place
    bool pulse = false;
};
