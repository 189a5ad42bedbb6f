/*
 * Each frame finds the fighter who is acting and tells every living fighter's view whether the
 * action involves it. With nobody acting, all count as involved and nobody is darkened.
 */
#include "battle/view/spotlight.h"

#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "items/item.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(Spotlight, Component)

static std::vector<Character*> Everybody() {
    auto& battle = *BattleManager::Instance();
    // A copy, so that adding the enemies leaves the battle's own list of allies as it is.
    auto all = battle.Allies;
    all.insert(all.end(), battle.enemyBattleManager->Enemies.begin(), battle.enemyBattleManager->Enemies.end());
    return all;
}

// Nobody while the player chooses: everybody can be looked at then.
Character* Spotlight::Acting() {
    // A player counts only while attacking or on auto attack; other fighters count for their whole
    // turn. Allies are looked at before enemies.
    for (auto* one : Everybody())
        if (one->isCurrentTurn && one->IsAlive() && (!one->IsPlayer || one->autoAttack || one->IsAttacking()))
            return one;
    return nullptr;
}

// In any action of the item in hand: nobody stands in the shade until just before he is hit.
bool Spotlight::IsInvolved(const Character& one, const Character& acting) {
    if (&one == &acting) return true;
    auto* item = acting.ItemInUse();
    // With no item in use, only the target joins the acting fighter.
    if (!item) return &one == acting.Target;
    auto holds = [&](const std::vector<Character*>& list) {
        return std::find(list.begin(), list.end(), &one) != list.end();
    };
    return std::ranges::any_of(item->itemInfo->currentStats.actions, [&](const ItemAction& action) {
        // An action on oneself reaches others only as an area effect, and then the allies; the
        // acting fighter was already accepted above. One matching action is enough, so a card that
        // hits an enemy and heals all allies involves both.
        if (action.self) return action.aoe && holds(acting.Allies);
        return action.aoe ? holds(acting.targets) : &one == acting.Target;
    });
}

void Spotlight::Update() {
    if (!BattleManager::Instance()) return;
    auto* acting = Acting();
    for (auto* one : Everybody())
        if (one->View && one->IsAlive()) one->View->SetInvolved(!acting || IsInvolved(*one, *acting));
}
