/*
 * Lists the fields of a riddle and of its status effect slots for the reflection macros. There is
 * no logic here; a new field takes part in reflection once it is named here.
 */
#include "modes/daily_challenge_data.h"

#include "battle/combatants/enemy_ai_base.h"
#include "classes/class_scriptable.h"
#include "items/item_data.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"

REFLECTION(StatusEffectSlot, void, slotPostion, statusEffects)
REFLECTION_TYPE(DailyChallengeData, Definition, challengeID, title, hint, challengeRequired, PlayerClass, maxHP,
                currentHP, currentShield, skillLevel, skillProgress, energiesToDraw, inventory, currentPerks,
                playerStatusEffects, EnemiesCaptureByNecronomicon, enemies, enemiesHps, enemiesShields,
                EnemiesEnergiesToDraw, solution, challengeRewards)
