/*
 * Holds what statuses share: live copies made from a template, stacking, texts, and what the
 * energies in an item add. Clone clears what belongs to one use, Init sets the first stack and the
 * energy influence, and IncreaseStatus carries the count on to the replacement. Texts are looked
 * up by the name of the status type, with numbers that subclasses supply.
 */
#include "perks/statuses/status_effect.h"

#include "app/audio_system.h"
#include "engine/numbers.h"

REFLECTION(StatusEffect, Definition, Icon, StatusParticle, StatusItemParticle, Dispellable, Duration, isDebuff,
           audioEvent, EfficiencyMultiplier)

void StatusEffect::ApplyEnergyEfficiencyMultiplier(float itemStatusEffectsEfficiencyMultiplier, float redEffectiveness,
                                                   float greenEffectiveness, float blueEffectiveness,
                                                   float whiteEffectiveness) {
    auto increase = [&](float effectiveness) {
        // Each colour is rounded before extraInfluence adds them up: with the other two factors at
        // 1, red 0.4 and blue 0.4 give 0 and 0, not 1. With EfficiencyMultiplier at its default of
        // 0 nothing is added.
        return Round(itemStatusEffectsEfficiencyMultiplier * effectiveness * EfficiencyMultiplier);
    };
    RedEnergyStatEffectiveness = redEffectiveness;
    GreenEnergyStatEffectiveness = greenEffectiveness;
    BlueEnergyStatEffectiveness = blueEffectiveness;
    WhiteEnergyStatEffectiveness = whiteEffectiveness;
    RedEnergyStatIncrease = increase(redEffectiveness);
    GreenEnergyStatIncrease = increase(greenEffectiveness);
    BlueEnergyStatIncrease = increase(blueEffectiveness);
    WhiteEnergyStatIncrease = increase(whiteEffectiveness);
    extraInfluence = RedEnergyStatIncrease + GreenEnergyStatIncrease + BlueEnergyStatIncrease + WhiteEnergyStatIncrease;
}

std::string StatusEffect::Text(std::string_view part, const TextArguments& arguments) const {
    return Texts::Get("StatusEffects", std::string(NameOf(StatusType())) + '_' + std::string(part), arguments);
}

std::string StatusEffect::GetLocalizedDescriptionWithEfficency(const std::string& efficency) const {
    return Text("desc", DescriptionArguments(efficency));
}

std::string StatusEffect::Tooltip(const Item* card) const {
    // A type without a tooltip text of its own shows its summary, filled with the same numbers.
    bool own = Texts::Has("StatusEffects", std::string(NameOf(StatusType())) + "_tooltip");
    return Text(own ? "tooltip" : "summary", card ? MarkArguments(*card) : TooltipArguments());
}

TextArgument StatusEffect::WithEfficency(int number, const std::string& efficency) {
    // Alone it stays a number, so that a text can choose its words by it.
    if (efficency.empty()) return number;
    return NumberText(number) + efficency;
}

std::shared_ptr<StatusEffect> StatusEffect::Clone() const {
    auto copy = Copy(*this);
    static_cast<EnergyInfluence&>(*copy) = {};
    copy->CurrentStacks = 0;
    // Whoever waits for the end of the original must not hear of the copy's.
    copy->OnEffectEnded_EV.Clear();
    return copy;
}

std::shared_ptr<StatusEffect> StatusEffect::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                           Character*) {
    // The newcomer is a plain copy with 0 stacks, so it needs the count: from 2, both end at 3.
    currentState->CurrentStacks = ++CurrentStacks;
    return currentState;
}

std::shared_ptr<StatusEffect> StatusEffect::Init(const StatusEffect& copy) const {
    auto live = copy.Clone();
    live->CurrentStacks = 1;
    // Only the EnergyInfluence part is taken from this one; the other values come from the
    // argument.
    static_cast<EnergyInfluence&>(*live) = *this;
    return live;
}

void StatusEffect::Apply(Character&, Character&) {
    if (!audioEvent.empty()) AudioSystem::TriggerEvent(audioEvent);
}

bool HasStatus(const std::vector<std::shared_ptr<StatusEffect>>& statuses, StatusType type) {
    return std::ranges::any_of(statuses, [&](auto& status) { return status->StatusType() == type; });
}
