// Whole item actions miss whoever still has a dodge left.
#pragma once

#include "items/item_action.h"
#include "perks/statuses/status_effect.h"

// Two counts limit it: dodges fall with missed actions, the duration at the start of the bearer's
// turns. The last dodge sets the duration to 0 as well.
class DodgeStatus : public StatusEffect {
public:
    REFLECTED_TYPE(DodgeStatus)

    Event<Item*, const ItemAction&> OnDodged; // with the action as it was meant

    // A merge adds one, whatever the newcomer holds; at 0 or below, BeforeAction lets actions
    // through.
    int totalDodges = 0; // left

    ::StatusType StatusType() const override { return ::StatusType::Dodge; }
    // A single dodge shows no number; 2 shows "2".
    std::string IconCount() const override { return totalDodges > 1 ? NumberText(totalDodges) : ""; }
    std::shared_ptr<StatusEffect> IncreaseStatus(const std::shared_ptr<StatusEffect>& currentState,
                                                 Character* from) override;
    void BeforeAction(Character& character, Item* itemUsed, ItemAction& action) override;
    void OnStartTurn(Character&) override { Duration--; }

protected:
    TextArguments DescriptionArguments(const std::string&) const override { return {totalDodges}; }
    TextArguments TooltipArguments() const override { return {totalDodges}; }
};
