// Power-ups through which every item action of their holder heals it.
#include "battle/combatants/character.h"
#include "engine/numbers.h"
#include "items/item_action_effects.h"
#include "perks/powerups/battle_power_up.h"

namespace {

class LifeStealPowerUp : public ItemPowerUp {
public:
    std::vector<Shared<ItemActionBaseEffect>> lifeStealEffect;

    void ModificateItemAction(ItemAction& action) const override {
        // Appended behind the action's own effects. Only the pointers are copied, so all actions
        // share the same effect objects, and a change to one would show in each of them.
        action.CustomEffects.insert(action.CustomEffects.end(), lifeStealEffect.begin(), lifeStealEffect.end());
    }

    REFLECT_TYPE(LifeStealPowerUp, ItemPowerUp, lifeStealEffect)

protected:
    TextArguments DescriptionArguments() const override {
        // The list needs at least one entry, as at() throws on an empty one. A first entry of
        // another kind shows 0.
        auto* first = dynamic_cast<const ItemActionLifeStealEffect*>(lifeStealEffect.at(0).get());
        return {first ? first->lifeStealDamagePercent : 0};
    }
};

class ThunderPercentageHealPowerUp : public LifeStealPowerUp {
public:
    REFLECT_TYPE(ThunderPercentageHealPowerUp, LifeStealPowerUp)
};

class ZephyrPowerUp : public LifeStealPowerUp {
public:
    float PercentDamage = 0; // of thunder, as a fraction

    void DamageMultiplier(Character*, const ItemAction& action, float& damage) const override {
        // Rounds the bonus, not the sum: 20 thunder damage at 0.25 becomes 25. Other elements stay
        // as they are.
        if (action.element == Element::thunder) damage += float(Round(damage * PercentDamage));
    }

    REFLECT_TYPE(ZephyrPowerUp, LifeStealPowerUp, PercentDamage)
};

} // namespace
