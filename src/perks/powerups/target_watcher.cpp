/*
 * Listens to the watched targets only while an action runs; the lists form a stack, so nested
 * actions must finish in reverse order of their start.
 */
#include "perks/powerups/target_watcher.h"

REFLECTION(TargetWatcher, BattlePowerUp)

void TargetWatcher::OnBeforeActionUse(ItemAction&, Character& character) {
    watched.push_back(Watched(character));
    for (auto* target : watched.back()) target->OnTakeDamage.Add(this, &TargetWatcher::OnTargetHurt);
}

void TargetWatcher::AfterAction(ItemAction&, Character&) {
    for (auto* target : watched.back()) target->OnTakeDamage.Remove(this, &TargetWatcher::OnTargetHurt);
    watched.pop_back();
}
