// The slime of a combatant on the battlefield, as the rules of the battle see it.
#pragma once

#include "engine/object.h"

class Character;
class CharacterStats;
class Item;
class ItemAction;

enum class DeravAnimations { attack, takeDamage, shieldDamage, shield, breakShield, idle, meleeToIdle };
REFLECT_ENUM(DeravAnimations, attack, takeDamage, shieldDamage, shield, breakShield, idle, meleeToIdle)

class BattleCharacterView : public Component {
public:
    virtual void Setup(Character& character, Transform* turnPlace) = 0;
    virtual void LookToTarget(Character* target) = 0;
    virtual void ReturnToStartingPostion() = 0;

    virtual void PlayAnimation(DeravAnimations animation, float time, bool wait) = 0;
    // Answers how long the action's own motion lasts; 0 for an action without one.
    virtual float PlayAnimation(const ItemAction& action, float time) = 0;
    virtual void DodgeAnimation() = 0;

    virtual void SpawnItem(Item& item) = 0;
    virtual void DespawnCurrentItem() = 0;

    virtual void UpdateView(const CharacterStats& stats) = 0; // what its statuses look like
    virtual void ShowStatusCounter(float damage, bool isPositive, float effectiveness, bool shieldDamage) = 0;
    virtual void Die() = 0; // once, until it is resurrected
    virtual void Resurrect() = 0;
};
