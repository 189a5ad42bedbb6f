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
    counting = Tween::Value(this, shown, amount, seconds, [this](float now) { Write(std::nearbyint(now)); })
                   .Ease(Ease::Linear)
                   .OnComplete(this, [this, amount] { Write(amount); });
    return counting;
}

void AmountCounter::Receive(const TemplateRef& icons, const RectTransform& start, float gain,
                            std::function<void()> onEnd) {
    auto& particles = Game().particleUIManager;
    int most = ParticleUIManager::MAX_PARTICLES, count = int(std::nearbyint(std::min(gain, float(most))));
    counting.Kill();
    StopReceiving();
    if (count <= 0 || !particles || !icons) {
        Write(shown + gain);
        if (onEnd) onEnd();
        return;
    }
    float step = count == most ? std::nearbyint(gain / float(most)) : 1;
    delivery = {shown, shown + gain, step, count, 0, std::move(onEnd), std::make_shared<ParticleUICancellationToken>()};
    particles->ParticleReached.Add(this, &AmountCounter::OnParticleReached);
    particles->PlayParticle(icons, start, *landing, arc, 200, count, delivery->flight.get());
}

void AmountCounter::OnParticleReached(RectTransform* where) {
    if (!delivery || !(landing == where)) return;
    AudioSystem::TriggerEvent("OnCoinReached");
    Write(delivery->from + delivery->step * float(++delivery->landed));
    if (delivery->landed < delivery->icons) return;
    Write(delivery->to);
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
