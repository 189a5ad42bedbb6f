// A power-up that learns what each action of its holder does to the foes.
#pragma once

#include "battle/combatants/character.h"
#include "perks/powerups/battle_power_up.h"

class TargetWatcher : public BattlePowerUp {
public:
    REFLECTED(TargetWatcher)

    void OnBeforeActionUse(ItemAction& action, Character& character) override;
    void AfterAction(ItemAction& action, Character& character) override;

protected:
    virtual std::vector<Character*> Watched(Character& holder) const { return holder.targets; }
    virtual void OnTargetHurt(float damage) = 0; // health is lost, below 0

private:
    std::vector<std::vector<Character*>> watched; // an action may set off another one
};
