// The endless tower: the curses that its floors offer, and what each is worth when the climb ends.
#pragma once

#include "core/common_types.h"
#include "engine/scenes.h"

class Modifier;
enum class ModifierType;

struct TowerModifierReward {
    Rarity rarity = Rarity::COMMON;
    float goldReward = 0;

    REFLECTED(TowerModifierReward)
};

class TowerManager : public Component, public Single<TowerManager> {
public:
    REFLECTED_TYPE(TowerManager)

    // Ids of two curses at most, of different types and none of these. One that the hero carries comes stronger.
    std::vector<int> GetCurrentFloorModifiers(const std::vector<ModifierType>& exceptList) const;
    // All of that rarity whose type the hero doesn't carry, in a random order.
    std::vector<int> GetAllNotOwnedModifiers(Rarity rarity) const;

    float GetModifierGoldReward(const Modifier& modifier) const;

protected:
    void Awake() override { ClaimInstance(this); }

private:
    std::vector<TowerModifierReward> towerModifierRewards;
};
