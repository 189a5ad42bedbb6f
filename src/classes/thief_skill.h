// Quick Fingers: charged by what the cards cost, as long as no card is used twice in a row. Once full it
// steals an energy by itself, only so often in a turn.
#pragma once

#include "classes/skill_definition.h"

struct EndBattleEvent;
struct OnPlayerEndTurnEvent;
struct OnPlayerResurrectedEvent;
struct OnPlayerUseItemEvent;

class ThiefSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(ThiefSkill)

    int usesPerTurn = 1;

    Event<> OnSkillUse;
    int CurrentUses() const { return currentUses; } // in this turn
    const Item* LastCard() const;                   // used again, it empties the meter; may be none

    void Bind(Character& character) override;
    void Unbind() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;
    void Execute(Character& character) override;

private:
    TextArguments Numbers() const override { return {usesPerTurn}; }
    void OnItemUse(const OnPlayerUseItemEvent& event);
    void ResetUses(const OnPlayerEndTurnEvent& event);
    void OnBattleEnded(const EndBattleEvent& event);
    void OnPlayerResurrectedEventHandler(const OnPlayerResurrectedEvent& event);
    void OnSkillFulfilled() { Execute(*SkillHost); }
    void OnBattleEnd();
    void Outline(bool on) const; // of the card used last

    int currentUses = 0;
    Ref<Item> lastItemUsedInstance; // a consumable's card may be gone
};
