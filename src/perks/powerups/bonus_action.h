// A hit of its own that a perk or a status lands beside the items of its holder.
#pragma once

#include "core/common_types.h"

class BattlePowerUp;
class Character;
class ItemAction;

// Takes a fresh copy of the action. The holder's power-ups see it like any other action, but for `silent`.
void LandBonusAction(Character& holder, const ItemAction& action, const std::vector<Character*>& at,
                     const BattlePowerUp* silent = nullptr);

// What a hit of that element looks like where it lands.
void ShowStrike(const Character& at, Element element);
