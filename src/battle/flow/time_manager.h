// How fast a battle runs: the player's choice, and the slow motion of its great moments.
#pragma once

#include "engine/scenes.h"

class AudioSource;
class Button;
class Image;
struct EndBattleEvent;
struct OnPlayerResurrectedEvent;

class TimeManager : public Component, public Single<TimeManager> {
public:
    REFLECTED_TYPE(TimeManager)

    Event<bool> OnSlomotion; // begins, ends; nobody listens yet

    static void SetupTime(float time);      // 1 is the usual speed
    static void SetupBattleSpeed();         // what the player has chosen, until the battle is over
    Task<> SlomotionRoutine(float seconds); // of real time; sounds sink with it

protected:
    void Awake() override { ClaimInstance(this); }
    void OnDestroy() override { EndSlomotion(); }

private:
    void EndSlomotion();

    int lastSlomotion = 0; // a newer one goes on where it meets an older one
    bool slow = false;
    std::vector<std::pair<Ref<AudioSource>, float>> pitches; // of the sounds, before they sank
};

// The button for impatient players. What it was set to holds for all battles on this device.
class DoubleSpeedButton : public Component, public Single<DoubleSpeedButton> {
public:
    REFLECTED_TYPE(DoubleSpeedButton)

    static constexpr const char* DOUBLE_SPEED_ACTIVE_KEY = "doubleBattleSpeed";
    float SpeedUpValue = 1.5f;

    static bool IsActive();
    void RefreshTime();

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override;

private:
    void ButtonCallback();
    void OnBattleEnd(const EndBattleEvent& event);
    void OnPlayerResurrectedEventHandler(const OnPlayerResurrectedEvent& event);

    Ref<Button> button;
    Ref<Object> activateImage; // shown while battles run faster
};
