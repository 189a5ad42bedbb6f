/*
 * Keeps how full one slot is and draws it. percent is the reckoning: it rises as soon as an energy
 * is accepted, while the picture may follow only when that energy has landed. projectPercent is a
 * separate preview, which AddEnergy clears before it adds anything. An accepted energy raises
 * OnChargedConfirmed first and OnCharge second, at once or, when animated, half a second later. A
 * missing border marks a slot without pictures, and the reckoning goes on without them.
 */
#include "items/item_energy.h"

#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "engine/random.h"
#include "engine/ui/image.h"

REFLECTION_TYPE(ItemEnergy, Component, border, image, proyectEnergy)

void ItemEnergy::Setup(EnergyType newType, float newPercent, const std::string& ownerClass) {
    type = newType;
    percent = newPercent;
    projectPercent = 0;
    if (!border) return;

    auto look = EnergyManager::Instance().GetEnergy(type, ownerClass);
    border->sprite = look->ItemSlot;
    image->sprite = proyectEnergy->sprite = look->ItemSlotFilled;
    GetObject().SetActive(true);
    ShowFill(percent);
    ShowPreview();
}

bool ItemEnergy::Fits(EnergyType colour) const {
    return type == EnergyType::WhiteEnergy || colour == EnergyType::WhiteEnergy || colour == type;
}

// A colour that doesn't fit brings 0.5 for any fill above 0, so 0.2 and 1 count the same; a fill
// of 0 brings nothing.
float ItemEnergy::Gain(const Energy& energy, float fillPercent) const {
    if (Fits(energy.energyData->EnergyType)) return fillPercent;
    return fillPercent > 0 ? 0.5f : 0;
}

void ItemEnergy::AddEnergy(Energy* energy, bool animated, float fillPercent) {
    ClearProyection();
    float gain = Gain(*energy, fillPercent);
    // What is too much is lost: a slot at 0.75 that gains 0.5 stops at 1.
    percent = std::clamp(percent + gain, 0.f, 1.f);
    if (animated) {
        OnChargedConfirmed.Raise(energy);
        energyAnimRoutine = StartTask(EnergyAnimation(energy, fillPercent));
        return;
    }
    // The token may be back in its pool when the slot tells that it was charged.
    auto colour = energy->energyData->EnergyType;
    ShowFill(percent);
    energy->HandleEnergyExplosion();
    OnChargedConfirmed.Raise(energy);
    OnCharge.Raise(colour, gain);
}

Task<> ItemEnergy::EnergyAnimation(Ref<Energy> energy, float fillPercent) {
    constexpr float duration = 0.5f;
    // Read before the wait, since the token may be gone after it.
    auto colour = energy->energyData->EnergyType;
    if (border) {
        vec3 bend = energy->BendTowards(GetTransform().Position(), Chance::Range(0, 2) ? 1 : -1);
        flight = Sequence(this)
                     .Append(Tween::Fly(energy, this, bend, bend, duration).Ease(Ease::Linear))
                     .Join(Tween::Scale(energy, 0.4f, duration).From(1.1f).Ease(Ease::Linear));
    }
    co_await Seconds(duration);
    // The fill as it stands now, so energies accepted during the flight show as well.
    ShowFill(percent);
    if (energy) energy->HandleEnergyExplosion();
    OnCharge.Raise(colour, fillPercent);
}

void ItemEnergy::ProjectEnergyLogic(const Energy& energy, float fillPercent) {
    projectPercent = std::clamp(projectPercent + percent + Gain(energy, fillPercent), 0.f, 1.f);
    if (!border) return;
    // Ends the pulse, which would pull at the same scale; ClearProyection lets it begin again from
    // 1.
    Tween::KillAll(border);
    Tween::Scale(border, 2, 0.3f).Ease(Ease::OutQuint);
    ShowPreview();
}

void ItemEnergy::ClearProyection() {
    projectPercent = 0;
    ApplyPulse();
    ShowPreview();
}

void ItemEnergy::Empty() {
    percent = projectPercent = 0;
    ShowFill(0);
    ShowPreview();
}

void ItemEnergy::PulseState(bool on) {
    pulse = on;
    ApplyPulse();
}

void ItemEnergy::Flash() {
    if (!border) return;
    StopPulse();
    Tween::Scale(border, 1.45f, 0.15f).From(1).Loops(4, Loop::YoYo);
}

void ItemEnergy::StopPulse() {
    if (!border) return;
    Tween::KillAll(border);
    border->GetTransform().SetLocalScale(1);
}

void ItemEnergy::ApplyPulse() {
    if (!border) return;
    // Stopped first, or endless tweens would pile up on the border. A full slot stays still even
    // while pulse is on.
    StopPulse();
    if (pulse && percent < 1) Tween::Scale(border, 1.4f, 0.3f).From(1).Ease(Ease::Linear).Loops(Endless, Loop::YoYo);
}

// Cuts off the rest of EnergyAnimation as well: OnCharge isn't raised for that energy, though
// percent keeps its gain.
void ItemEnergy::StopEnergyAnimation() {
    StopTask(energyAnimRoutine);
    flight.Kill();
}

void ItemEnergy::ShowFill(float amount) {
    if (image) image->fillAmount = amount;
}

void ItemEnergy::ShowPreview() {
    if (proyectEnergy) proyectEnergy->fillAmount = projectPercent;
}
