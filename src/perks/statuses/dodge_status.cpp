/*
 * Empties an item action aimed at a bearer with dodges left, spends one dodge and tells listeners
 * what was missed.
 */
#include "perks/statuses/dodge_status.h"

#include "battle/combatants/character.h"
#include "battle/view/battle_character_view.h"
#include "core/quest_events.h"
#include "items/item_action_effects.h"

REFLECTION_TYPE(DodgeStatus, StatusEffect, totalDodges)

std::shared_ptr<StatusEffect> DodgeStatus::IncreaseStatus(const std::shared_ptr<StatusEffect>&, Character*) {
    totalDodges++;
    CurrentStacks++;
    return shared_from_this();
}

void DodgeStatus::BeforeAction(Character& character, Item* itemUsed, ItemAction& action) {
    // Actions without an item, or on oneself, cost no dodge.
    if (totalDodges <= 0 || action.self || !itemUsed) return;
    // Must be asked while the action still has its damage.
    if (character.IsPlayer && character.WouldDieIfDamageTaken(action))
        QuestEvents::Instance()->OnDeadlyDamageDodged.Raise();

    // Copied before the clearing, or listeners would get an empty action.
    auto missed = action.GetClone();
    action.DamageStat.Nullify();
    action.HealStat.Nullify();
    action.debuffs.clear();
    action.buffs.clear();
    for (auto& effect : action.CustomEffects) effect->NullifyEffect(action);
    if (character.View) character.View->DodgeAnimation();

    // The last dodge ends the status early.
    if (--totalDodges == 0) Duration = 0;
    OnDodged.Raise(itemUsed, missed);
}
