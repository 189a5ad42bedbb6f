/*
 * Picks the account's unlock flag for a class and returns its address, so callers can both read
 * and set it while the account lives.
 */
#include "core/class_unlocks.h"

#include "core/game_state.h"

bool* ClassUnlockFlag(GameState& account, PlayerClass playerClass) {
    switch (playerClass) {
    case PlayerClass::THIEF: return &account.thiefUnlocked;
    case PlayerClass::SORCERER: return &account.sorcererUnlocked;
    case PlayerClass::ALCHEMIST: return &account.alchemistUnlocked;
    case PlayerClass::BERSERKER: return &account.berserkerUnlocked;
    case PlayerClass::BARD: return &account.bardUnlocked;
    case PlayerClass::PALADIN: return &account.PaladinUnlocked;
    case PlayerClass::NECROMANCER: return &account.NecromancerUnlocked;
    // WARRIOR, WARRIOR_TUTORIAL, NONE and COUNT end here, so callers must check for null.
    default: return nullptr;
    }
}
