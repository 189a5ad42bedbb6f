// A riddle of the dojo: one whole battle, down to the last energy, that can be won in its first round.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "gifts/giftable_item_definition.h"

class ClassScriptable;
class EnemyAIBase;
class ItemData;
class Perk;
class StatusEffect;

// What lies on one card from the start.
struct StatusEffectSlot {
    ivec2 slotPostion{0}; // a cell of the hero's grid
    std::vector<Shared<StatusEffect>> statusEffects;

    REFLECTED(StatusEffectSlot)
};

class DailyChallengeData : public Definition {
public:
    REFLECTED_TYPE(DailyChallengeData)

    int challengeID = 0;
    LocalizedText title, hint;
    Shared<DailyChallengeData> challengeRequired; // to be won first, or none

    Shared<ClassScriptable> PlayerClass;
    int maxHP = 0, currentHP = 0, currentShield = 0;
    int skillLevel = 0, skillProgress = 0;
    std::vector<EnergyType> energiesToDraw; // all of them at once
    Shared<ItemData> inventory;
    std::vector<Shared<Perk>> currentPerks;
    std::vector<StatusEffectSlot> playerStatusEffects;
    std::vector<Shared<EnemyAIBase>> EnemiesCaptureByNecronomicon; // guests that the hero brings along

    std::vector<Shared<EnemyAIBase>> enemies;
    std::vector<int> enemiesHps, enemiesShields; // in the order of the enemies; without one: its own, and none
    std::vector<EnergyType> EnemiesEnergiesToDraw;

    std::vector<GiftableItemDefinition> challengeRewards; // for the first win
    std::vector<std::string> solution;                    // moves that win it, for the tests to play
};
