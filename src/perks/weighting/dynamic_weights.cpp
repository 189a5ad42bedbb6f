// What makes a perk suit a hero. Data files name these.
#include "core/player_state.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"

namespace {

// What an item is good for.
enum class ItemTrait {
    // From Burn on, the names must be spelled as in StatusType, because Has compares them as text.
    // The numbers differ between the two: Burn is 8 here and 0 there.
    Fire,
    Thunder,
    Ice,
    Earth,
    Pierce,
    MultiAction,
    Shield,
    NonStatusEffect,
    Burn,
    Poison,
    Stun,
    Freeze,
    Weaken,
    Slow,
    Bleeding,
    Haste
};
REFLECT_ENUM(ItemTrait, Fire, Thunder, Ice, Earth, Pierce, MultiAction, Shield, NonStatusEffect, Burn, Poison, Stun,
             Freeze, Weaken, Slow, Bleeding, Haste)

bool Hurts(const ItemAction& action, Element element) {
    // The element alone isn't enough: an action that has one but no base damage doesn't count.
    return action.DamageStat.BaseValue > 0 && action.element == element;
}

// Judges a single action. Traits with a rule of their own return from the switch, and the rest
// fall out of it to the search by status name.
bool Has(const ItemAction& action, ItemTrait trait) {
    switch (trait) {
    case ItemTrait::Fire: return Hurts(action, Element::fire);
    case ItemTrait::Thunder: return Hurts(action, Element::thunder);
    case ItemTrait::Ice: return Hurts(action, Element::ice);
    case ItemTrait::Earth: return Hurts(action, Element::earth);
    case ItemTrait::Pierce: return action.pierceDamage;
    // ItemsDynamicWeight answers this one from the number of actions before it gets here.
    case ItemTrait::MultiAction: return false; // of the whole item
    case ItemTrait::Shield: return action.ShieldStat.BaseValue > 0;
    // Only debuffs rule an action out; one that hurts and brings a buff still counts.
    case ItemTrait::NonStatusEffect: return action.DamageStat.BaseValue > 0 && action.debuffs.empty();
    default: break; // the others are named as the statuses that they bring
    }
    // Debuffs and buffs are both searched, so the trait fits whether the status harms or helps its
    // bearer.
    auto isIt = [&](auto& status) { return NameOf(status->StatusType()) == NameOf(trait); };
    return std::ranges::any_of(action.debuffs, isIt) || std::ranges::any_of(action.buffs, isIt);
}

// Counts items, not actions: an item with two fire actions adds to the Fire trait once. The
// inventory and the backpack count alike, and both must exist, since they are dereferenced
// unchecked.
class ItemsDynamicWeight : public IDynamicWeight {
public:
    ItemTrait trait = ItemTrait::Fire;
    float extraWeightPerItem = 0;
    float hasNotWeightValue = 0; // without any such item

    float GetWeight(const PlayerState& playerState) const override {
        auto fits = [&](const ItemSerializableData& item) {
            // An entry without item info has no actions to look at, so it never fits.
            if (!item.itemInfo) return false;
            auto& actions = item.itemInfo->baseStats.actions;
            if (trait == ItemTrait::MultiAction) return actions.size() > 1;
            return std::any_of(actions.begin(), actions.end(), [&](auto& action) { return Has(action, trait); });
        };
        auto count = [&](const ItemData& grid) {
            return std::count_if(grid.itemData.begin(), grid.itemData.end(), fits);
        };
        auto held = count(*playerState.currentInventory) + count(*playerState.currentBackpack);
        // The weight grows in a straight line: with 2.5 for each item, three fitting items give
        // 7.5. With none the result is hasNotWeightValue instead of 0, so a missing item can have
        // a weight of its own.
        return held > 0 ? extraWeightPerItem * float(held) : hasNotWeightValue;
    }

    REFLECT_TYPE(ItemsDynamicWeight, IDynamicWeight, trait, extraWeightPerItem, hasNotWeightValue)
};

struct DynamicWeightByLevelData {
    float weight = 0;
    int level = 0;

    REFLECT(DynamicWeightByLevelData, void, weight, level)
};

class LevelDynamicWeight : public IDynamicWeight {
public:
    std::vector<DynamicWeightByLevelData> dynamicWeightByLevelData;

    // The level must match exactly, with nothing taken from the nearest entry. Given weight 5 at
    // level 1 and 3 at level 2, a hero of level 2 gets 3 and one of level 4 gets 0. If a level is
    // listed twice, the first entry wins.
    float GetWeight(const PlayerState& playerState) const override {
        for (auto& entry : dynamicWeightByLevelData)
            if (entry.level == playerState.baseStats.Level) return entry.weight;
        return 0;
    }

    REFLECT_TYPE(LevelDynamicWeight, IDynamicWeight, dynamicWeightByLevelData)
};

struct DynamicWeightByPerkData {
    float weight = 0;
    int perk = 0; // its id: perks may favour each other

    REFLECT(DynamicWeightByPerkData, void, weight, perk)
};

// For each of these perks that the hero holds, as often as it does.
class CurrentPerksDynamicWeight : public IDynamicWeight {
public:
    std::vector<DynamicWeightByPerkData> dynamicWeightByPerkData;

    // Each pair of a held perk and a matching entry adds once. A perk that is in the hero's list
    // twice, with an entry of weight 1.5, gives 3; two entries for the same perk add up as well.
    float GetWeight(const PlayerState& playerState) const override {
        float sum = 0;
        for (auto& held : playerState.baseStats.allCurrentPerks)
            for (auto& entry : dynamicWeightByPerkData)
                if (entry.perk == held->ID) sum += entry.weight;
        return sum;
    }

    REFLECT_TYPE(CurrentPerksDynamicWeight, IDynamicWeight, dynamicWeightByPerkData)
};

} // namespace
