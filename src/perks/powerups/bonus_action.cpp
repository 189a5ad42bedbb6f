/*
 * Lands an extra hit on a list of receivers, between the same before and after hooks of the
 * holder's power-ups that surround an action.
 */
#include "perks/powerups/bonus_action.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "items/item_action.h"
#include "perks/powerups/battle_power_up.h"

void LandBonusAction(Character& holder, const ItemAction& action, const std::vector<Character*>& at,
                     const BattlePowerUp* silent) {
    // The hooks may change the action they get, so the caller's own stays out of their reach.
    auto copy = action.GetClone();
    copy.user = &holder;
    // A copy, so that both loops run over the same power-ups even if the holder's list changes
    // meanwhile.
    auto powerUps = holder.battlePowerups;
    for (auto& powerUp : powerUps)
        if (powerUp.get() != silent) powerUp->OnBeforeActionUse(copy, holder);
    // The list is the caller's: a hit may kill others, who leave the battle's own one.
    for (auto* receiver : std::vector(at.rbegin(), at.rend()))
        if (receiver && !receiver->IsDead) {
            ShowStrike(*receiver, copy.element);
            receiver->TakeDamage(copy, true, true, false);
        }
    for (auto& powerUp : powerUps)
        if (powerUp.get() != silent) powerUp->AfterAction(copy, holder);
}

void ShowStrike(const Character& at, Element element) {
    if (at.View) Object::TryInstantiate("Effects/Strikes/" + std::string(NameOf(element)), &at.View->GetObject());
}
