/*
 * Draws one energy token and moves it relative to its parent, whose centre is its resting place.
 * Flying in, sliding and bobbing all write the same position, so Update bobs only while no tween
 * of this view is playing. Reset brings the token back to a neutral state for its next use, after
 * which Setup gives it a new look.
 */
#include "battle/view/energy_view.h"

#include "app/audio_system.h"
#include "battle/energy/energy_scriptable.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "perks/statuses/status_type.h"

REFLECTION_TYPE(EnergyView, Component, image, secondImage, autoplayBackground, burnEffect, slowEffect, freezeEffect,
                explosion, freq, amplitud, touchArea)

void EnergyView::Setup(const EnergyScriptable& energy, bool interactable, bool sideways, float drawDelay) {
    sideMovement = sideways;
    image->sprite = secondImage->sprite = energy.Background;
    image->raycastTarget = interactable;
    if (touchArea) touchArea->raycastTarget = interactable;
    // Kept for PlayExplosion, which gives this colour to its sparks.
    light = energy.EnergyMaterial ? energy.EnergyMaterial->GetColor() : Color{};

    FlyIn(drawDelay, 1);
}

void EnergyView::FlyIn(float delay, float seconds) {
    auto& place = GetTransform();
    vec3 start = GetObject().Parent()->GetTransform().Position();
    // A full token's width past the right edge. The position is set at once, so the token waits
    // out there during the delay.
    start.x = Screen::Size().x + place.GetObject().GetRect()->Size().x;
    place.SetPosition(start);
    Tween::KillAll(this);
    Tween::MoveLocal(this, vec2(0), seconds).Ease(Ease::OutExpo).Delay(delay);
}

void EnergyView::Deal(float delay) {
    FlyIn(delay, 0.5f);
    // Has to follow FlyIn, which kills all tweens of this view and would take this wait with them.
    Tween::Wait(this, delay + 0.1f).OnComplete(this, [] { AudioSystem::TriggerEvent("OnEnergyDealt"); });
}

void EnergyView::Update() {
    if (Tween::IsAnyPlaying(this)) return;
    auto& place = GetTransform();
    vec3 world = GetObject().Parent()->GetTransform().Position();
    // The parent's place on the screen shifts the wave, so that neighbours don't bob in step.
    float phase = sideMovement ? world.y : world.x;
    float offset = amplitud * std::sin((float(Clock::time) + phase) * freq);
    place.SetLocalPosition(sideMovement ? vec3(offset, 0, 0) : vec3(0, offset, 0));
}

void EnergyView::SetDouble() { secondImage->GetObject().SetActive(true); }

void EnergyView::AutoplayView(bool on) {
    if (autoplayBackground) autoplayBackground->SetActive(on);
}

void EnergyView::TurnOnStatusType(const std::vector<StatusType>& statuses) {
    auto has = [&](StatusType type) { return std::find(statuses.begin(), statuses.end(), type) != statuses.end(); };
    bool frozen = has(StatusType::Freeze);
    if (burnEffect) burnEffect->SetActive(has(StatusType::Burn) || has(StatusType::MegaBurn));
    if (freezeEffect) freezeEffect->SetActive(frozen);
    // Freeze hides slow: a card with both shows only the ice.
    if (slowEffect) slowEffect->SetActive(has(StatusType::Slow) && !frozen);
}

void EnergyView::PlayExplosion() {
    // It outlives the token, which goes back into its pool.
    auto* made = explosion ? explosion.TryInstantiate(GetObject().Parent()->Parent()) : nullptr;
    if (!made) return;
    made->GetTransform().SetPosition(GetTransform().Position());
    for (auto* sparks : made->GetAllInChildren<ParticleSystem>()) sparks->SetStartColor(light);
    // The wait belongs to the explosion and not to this view, so Reset can't kill it and leave the
    // explosion behind.
    auto* owner = &made->GetTransform();
    Tween::Wait(owner, 2).OnComplete(owner, [made] { made->Destroy(); });
}

void EnergyView::GoToCenter() { StartTask(SlideToCenter()); }

Task<> EnergyView::SlideToCenter() {
    // The layout moves the parent and the token with it. Putting back the old world position makes
    // the slide start where the token was last seen.
    vec3 before = GetTransform().Position();
    co_await EndOfFrame(); // the row is laid out anew
    GetTransform().SetPosition(before);
    Tween::KillAll(this);
    Tween::MoveLocal(this, vec2(0), 0.5f).Ease(Ease::OutExpo);
}

void EnergyView::Reset() {
    // Killed first, or a running tween would go on moving the token after its position is set back
    // below.
    Tween::KillAll(this);
    TurnOnStatusType({});
    AutoplayView(false);
    secondImage->GetObject().SetActive(false);
    GetTransform().SetLocalPosition(vec3(0));
    GetTransform().SetLocalScale(1);
}
