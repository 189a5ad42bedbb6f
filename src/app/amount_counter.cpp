/*
 * Keeps one shown number and changes it in one of two ways: a tween that counts to a target, or a
 * delivery whose part of the gain grows with each icon that lands. Only one of them runs at a
 * time, so each public call first kills the tween and drops the delivery.
 */
#include "app/amount_counter.h"

#include "app/audio_system.h"
#include "app/particle_ui_manager.h"
#include "core/game_manager.h"
#include "engine/numbers.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(AmountCounter, Component, text, landing, arc)

void AmountCounter::Write(float amount) {
    shown = amount;
    text->text = NumberText(amount);
}

void AmountCounter::Show(float amount) {
    StopReceiving();
    counting.Kill();
    Write(amount);
}

Tween AmountCounter::CountTo(float amount, float seconds) {
    StopReceiving();
    counting.Kill();
    // Steps are rounded for display only; the last write puts in the exact amount, so a count to
    // 12.4 shows 12 and then 12.4.
    counting = Tween::Value(this, shown, amount, seconds, [this](float now) { Write(std::nearbyint(now)); })
                   .Ease(Ease::Linear)
                   .OnComplete(this, [this, amount] { Write(amount); });
    return counting;
}

void AmountCounter::Receive(const TemplateRef& icons, const RectTransform& start, float gain,
                            std::function<void()> onEnd) {
    auto& particles = Game().particleUIManager;
    int count = int(std::nearbyint(std::min(gain, float(ParticleUIManager::MAX_PARTICLES))));
    counting.Kill();
    StopReceiving();
    // A gain below one half rounds to no icons and is written at once.
    if (count <= 0 || !particles || !icons) {
        Write(shown + gain);
        if (onEnd) onEnd();
        return;
    }
    delivery = {shown, gain, count, 0, std::move(onEnd), std::make_shared<ParticleUICancellationToken>()};
    particles->ParticleReached.Add(this, &AmountCounter::OnParticleReached);
    particles->PlayParticle(icons, start, *landing, arc, 200, count, delivery->flight.get());
}

void AmountCounter::OnParticleReached(RectTransform* where) {
    if (!delivery || !(landing == where)) return;
    AudioSystem::TriggerEvent("OnCoinReached");
    float share = float(++delivery->landed) / float(delivery->icons);
    // From 10 with a gain of 5, the second of 5 icons shows 12.
    Write(share < 1 ? std::nearbyint(delivery->from + delivery->gain * share) : delivery->from + delivery->gain);
    if (share < 1) return;
    // Taken out first, because StopReceiving destroys the delivery; called last, so that it may
    // start a new one.
    auto onEnd = std::move(delivery->onEnd);
    StopReceiving();
    if (onEnd) onEnd();
}

void AmountCounter::StopReceiving() {
    if (!delivery) return;
    delivery->flight->CancelParticle();
    delivery.reset();
    Game().particleUIManager->ParticleReached.RemoveAllOf(this);
}
