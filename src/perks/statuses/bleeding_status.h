// A leak: every hit taken hurts a little more.
#pragma once

#include "perks/statuses/status_effect.h"

// One object carries the whole bleeding: a merge adds to its count, while the duration tells only
// how long it stays.
class BleedingStatus : public StatusEffect {
public:
    REFLECTED_TYPE(BleedingStatus)

    int bleedingCount = 0; // the damage that it adds

    ::StatusType StatusType() const override { return ::StatusType::Bleeding; }
    std::string IconCount() const override { return "+" + NumberText(bleedingCount); }
    int AmountOfOne() const override { return bleedingCount; }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void OnPostDamageTaken(Character& character) override;
    // Time runs off at the start of a turn, so a duration of 2 reaches 0 at the second start.
    void OnStartTurn(Character&) override { Duration--; }

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override {
        return {WithEfficency(bleedingCount, efficency)};
    }
    // Order matters to the text: duration first, then damage, the reverse of the burn's tooltip.
    TextArguments TooltipArguments() const override { return {Duration, bleedingCount}; }
};
