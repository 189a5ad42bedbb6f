/*
 * Changes an action by how well the player did in a challenge. ApplyChallenge sorts the result
 * into a gesture and hands it to the Apply of the kind, which writes into the action that it was
 * given. Swords change the damage, and wands and whips inherit that; shields change the shield;
 * darts and torches work on the first debuff, too. The other kinds are only registered here.
 */
#include "items/item_kinds.h"

#include "battle/combatants/pet_scriptable.h"
#include "perks/statuses/burn_status.h"
#include "perks/statuses/poison_status.h"

REFLECTION_TYPE(ItemAxe, ItemScriptable)
REFLECTION_TYPE(ItemBase, ItemScriptable)
REFLECTION_TYPE(ItemDagger, ItemScriptable)
REFLECTION_TYPE(ItemHammer, ItemScriptable)
REFLECTION_TYPE(ItemJump, ItemScriptable)
REFLECTION_TYPE(ItemPoisonDagger, ItemScriptable)
REFLECTION_TYPE(ItemShortBow, ItemScriptable)
REFLECTION_TYPE(ItemSpear, ItemScriptable)
REFLECTION_TYPE(ItemConsumableBomb, ItemScriptable)
REFLECTION_TYPE(ItemConsumableLesserHealPotion, ItemScriptable)
REFLECTION_TYPE(ItemPetHurt, ItemScriptable, PetScriptableToUnlock)
REFLECTION(ItemWithChallenge, ItemScriptable)
REFLECTION_TYPE(ItemSword, ItemWithChallenge)
REFLECTION_TYPE(ItemWand, ItemSword)
REFLECTION_TYPE(ItemWhip, ItemSword)
REFLECTION_TYPE(ItemShield, ItemWithChallenge)
REFLECTION_TYPE(ItemPoisonDart, ItemWithChallenge)
REFLECTION_TYPE(ItemTorch, ItemWithChallenge)

void ItemWithChallenge::ApplyChallenge(ItemAction& action, float multiplayer) const {
    // Compared as double, so the float 0.9f, which lies slightly below 0.9, isn't perfect yet.
    // From 0.2f up to there the action stays as it is.
    if (double(multiplayer) >= 0.9) Apply(action, Gesture::Perfect);
    else if (multiplayer == 0) Apply(action, Gesture::Failed);
    else if (multiplayer < 0.2f) Apply(action, Gesture::Poor);
}

// Rounds to whole points: a sword's damage of 7 becomes 8 (from 8.4) when perfect and 6 (from 5.6)
// when poor.
static void Multiply(StatDataFloat& stat, float factor) {
    stat.CurrentValue = float(Round(stat.CurrentValue * factor));
}

void ItemSword::Apply(ItemAction& action, Gesture gesture) const {
    Multiply(action.DamageStat, gesture == Gesture::Perfect ? 1.2f : gesture == Gesture::Poor ? 0.8f : 0.5f);
}

void ItemShield::Apply(ItemAction& action, Gesture gesture) const {
    if (gesture == Gesture::Failed) action.ShieldStat.CurrentValue = 1;
    else Multiply(action.ShieldStat, gesture == Gesture::Perfect ? 1.5f : 0.8f);
}

// The action's first debuff as an own copy, or none when it is of another kind.
template <class Status> static std::shared_ptr<Status> CopyOfFirstDebuff(const ItemAction& action) {
    if (action.debuffs.empty()) return nullptr;
    auto& first = *action.debuffs[0];
    return std::dynamic_pointer_cast<Status>(first.Init(first));
}

void ItemPoisonDart::Apply(ItemAction& action, Gesture gesture) const {
    if (gesture == Gesture::Perfect) Multiply(action.DamageStat, 2);
    auto poison = CopyOfFirstDebuff<PoisonStatus>(action);
    if (!poison) return;
    // Perfect takes 1 as well, but there the copy goes into the old poison through IncreaseStatus;
    // the others replace that poison, with 2 when poor and 1 when failed.
    poison->Duration = poison->poison = gesture == Gesture::Poor ? 2 : 1;
    auto& first = action.debuffs[0];
    first = gesture == Gesture::Perfect ? first->IncreaseStatus(poison, nullptr) : poison;
}

void ItemTorch::Apply(ItemAction& action, Gesture gesture) const {
    if (gesture == Gesture::Perfect) Multiply(action.DamageStat, 2);
    auto burn = CopyOfFirstDebuff<BurnStatus>(action);
    if (!burn) return;
    // Leaves before the lines below, so the second burn keeps the duration and damage that it was
    // copied with.
    if (gesture == Gesture::Perfect) return action.debuffs.push_back(burn); // they stack
    burn->Duration = 2;
    burn->burnDamage = gesture == Gesture::Poor ? 3 : 2;
    action.debuffs[0] = burn;
}
