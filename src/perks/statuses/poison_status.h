// Poison, which hurts at each start of a turn and fades.
#pragma once

#include "perks/statuses/status_effect.h"

class PoisonStatus : public StatusEffect {
public:
    REFLECTED_TYPE(PoisonStatus)

    Event<PoisonStatus*, int> OnPoisonDamageApplied; // with the damage

    int poison = 0; // damage of the next time
    int PoisonToModifyEachTurn = -1;

    ::StatusType StatusType() const override { return ::StatusType::Poison; }
    std::string IconCount() const override { return NumberText(poison); }
    int AmountOfOne() const override { return poison; }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void OnStartTurn(Character& character) override;

protected:
    TextArguments DescriptionArguments(const std::string& efficency) const override;
    TextArguments TooltipArguments() const override {
        return {Duration, (PoisonToModifyEachTurn > 0 ? "+" : "") + NumberText(PoisonToModifyEachTurn)};
    }
};

// Takes the poison out of every item action that reaches its bearer.
class AntiPoisonStatus : public StatusEffect {
public:
    REFLECTED_TYPE(AntiPoisonStatus)

    ::StatusType StatusType() const override { return ::StatusType::AntiPoison; }
    void BeforeAction(Character& character, Item* itemUsed, ItemAction& action) override;
    void OnStartTurn(Character&) override { Duration--; }

protected:
    TextArguments TooltipArguments() const override { return {Duration}; }
};
