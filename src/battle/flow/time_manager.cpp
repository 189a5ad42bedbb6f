/*
 * Sets the speed of the game clock in battle: normal, raised by the player's button, or slowed for
 * a moment. The button keeps its state in the preferences, from which SetupBattleSpeed restores
 * the speed after a slow motion. Slow motions may overlap: the first one lowers the pitches, and
 * the latest one ends it for all.
 */
#include "battle/flow/time_manager.h"

#include "app/audio_system.h"
#include "battle/flow/battle_manager.h"
#include "core/account.h"
#include "core/game_events.h"
#include "engine/input.h"
#include "engine/sound/audio_source.h"
#include "engine/storage/preferences.h"
#include "engine/ui/button.h"

REFLECTION_TYPE(TimeManager, Component)
REFLECTION_TYPE(DoubleSpeedButton, Component, SpeedUpValue, button, activateImage)

void TimeManager::SetupTime(float time) {
    Clock::timeScale = time;
    // The step shrinks with the scale, 0.02 becoming 0.003 at 0.15, so their ratio stays the same.
    Clock::fixedStep = 0.02f * time;
}

void TimeManager::SetupBattleSpeed() {
    auto* speed = DoubleSpeedButton::Instance();
    auto* battle = BattleManager::Instance();
    // Once the battle is won or lost, the raised speed no longer applies.
    bool isOver = battle && battle->GetOutcome() != BattleManager::Outcome::None;
    SetupTime(speed && DoubleSpeedButton::IsActive() && !isOver ? speed->SpeedUpValue : 1);
}

Task<> TimeManager::SlomotionRoutine(float seconds) {
    // If a second call makes this 2, the first one still holds 1, sees the difference after its
    // wait and leaves without restoring anything.
    int mine = ++lastSlomotion;
    // Only the first of overlapping calls stores the pitches. A second one would store the lowered
    // 0.7 as if it were the original.
    if (!std::exchange(slow, true)) {
        OnSlomotion.Raise(true);
        for (auto* source : Scenes::FindAll<AudioSource>()) {
            if (source->IsPlaying() && source->Position() == 0) continue; // begins with this moment, and belongs to it
            pitches.emplace_back(source, source->pitch);
            source->pitch = 0.7f;
        }
    }
    AudioSystem::TriggerEvent("OnSlowmotion");
    SetupTime(0.15f);
    // It is there to be seen: whoever touches the screen after a while has seen it.
    constexpr float least = 0.6f;
    // Counted in unscaled time: at a scale of 0.15 a second of game time would last almost 7 real
    // ones.
    float passed = 0;
    co_await Until([&] {
        passed += Clock::unscaledDeltaTime;
        auto touch = Input::FirstTouch();
        return passed >= seconds || (passed > least && touch && touch->phase == Touch::Phase::Began);
    });
    if (mine != lastSlomotion) co_return;
    SetupBattleSpeed();
    EndSlomotion();
}

void TimeManager::EndSlomotion() {
    if (!std::exchange(slow, false)) return;
    // The list is emptied for the next slow motion, and sources that have gone in the meantime are
    // skipped.
    for (auto& [source, pitch] : std::exchange(pitches, {}))
        if (source) source->pitch = pitch;
    OnSlomotion.Raise(false);
}

bool DoubleSpeedButton::IsActive() { return Preferences::GetInt(DOUBLE_SPEED_ACTIVE_KEY) == 1; }

void DoubleSpeedButton::Start() {
    // Without the upgraded shrine the button hides and listens to nothing, and the clock is left
    // alone.
    if (!TownHall().isShrineUpgraded()) {
        GetObject().SetActive(false);
        return;
    }
    auto& bus = Game().persistentEventSystem;
    bus.AddEventListener(this, &DoubleSpeedButton::OnBattleEnd);
    bus.AddEventListener(this, &DoubleSpeedButton::OnPlayerResurrectedEventHandler);
    button->OnClick.Add(this, &DoubleSpeedButton::ButtonCallback);
    RefreshTime();
}

void DoubleSpeedButton::RefreshTime() {
    activateImage->SetActive(IsActive());
    TimeManager::SetupTime(IsActive() ? SpeedUpValue : 1);
}

void DoubleSpeedButton::ButtonCallback() {
    Preferences::SetInt(DOUBLE_SPEED_ACTIVE_KEY, IsActive() ? 0 : 1);
    RefreshTime();
}

void DoubleSpeedButton::OnBattleEnd(const EndBattleEvent&) {
    Game().persistentEventSystem.RemoveEventListener(this, &DoubleSpeedButton::OnBattleEnd);
    button->OnClick.RemoveAllOf(this);
    GetObject().SetActive(false);
}

void DoubleSpeedButton::OnPlayerResurrectedEventHandler(const OnPlayerResurrectedEvent&) { RefreshTime(); }
