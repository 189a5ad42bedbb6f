#include "perks/statuses/status_effect.h"

#include "engine/numbers.h"

REFLECTION(StatusEffect, Definition, Icon, StatusParticle, StatusItemParticle, LocalizedName, LocalizedDescription,
           LocalizedSummary, Dispellable, Duration, isDebuff, audioEvent, EfficiencyMultiplier)

void StatusEffect::ApplyEnergyEfficiencyMultiplier(float itemStatusEffectsEfficiencyMultiplier, float redEffectiveness,
                                                   float greenEffectiveness, float blueEffectiveness,
                                                   float whiteEffectiveness) {
    auto increase = [&](float effectiveness) {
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

std::string StatusEffect::Description() const { return GetLocalizedDescriptionWithEfficency(""); }

std::string StatusEffect::GetLocalizedDescriptionWithEfficency(const std::string& efficency) const {
    return LocalizedDescription.With(DescriptionArguments(efficency)).Text();
}

TextArgument StatusEffect::WithEfficency(int number, const std::string& efficency) {
    // Alone it stays a number, so that a text can choose its words by it.
    if (efficency.empty()) return number;
    return NumberText(number) + efficency;
}

std::shared_ptr<StatusEffect> StatusEffect::Clone() const {
    auto copy = Copy(*this);
    copy->CurrentStacks = copy->extraInfluence = 0;
    copy->RedEnergyStatEffectiveness = copy->GreenEnergyStatEffectiveness = 0;
    copy->BlueEnergyStatEffectiveness = copy->WhiteEnergyStatEffectiveness = 0;
    copy->RedEnergyStatIncrease = copy->GreenEnergyStatIncrease = 0;
    copy->BlueEnergyStatIncrease = copy->WhiteEnergyStatIncrease = 0;
    copy->OnEffectEnded_EV.Clear();
    return copy;
}

std::shared_ptr<StatusEffect> StatusEffect::IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                           Character*) {
    currentState->CurrentStacks = ++CurrentStacks;
    return currentState;
}
