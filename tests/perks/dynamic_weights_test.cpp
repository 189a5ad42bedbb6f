#include <gtest/gtest.h>

#include "battle/battle_fixture.h"
#include "engine/json.h"
#include "perks/powerups/perk.h"
#include "perks/weighting/dynamic_weight_manager.h"

namespace {

Shared<Perk> Weighted(const char* weights) {
    Shared<Perk> perk;
    ReadValue(Json{{"type", "Perk"}, {"allDynamicWeights", Json::parse(weights)}}, perk);
    return perk;
}

constexpr int torch = 109, rollerSkate = 121;

} // namespace

TEST_F(BattleTest, PerksThatSuitTheHeroWeighMore) {
    auto hero = MakeHero({torch, torch, knife, rollerSkate});
    hero->baseStats.Level = 5;
    auto stackable = Definitions::Find<Perk>("Perks/SecondHelping");
    hero->baseStats.AddPerk({stackable, stackable});
    struct {
        const char* weights;
        float sum;
    } cases[]{
        {"[]", 1},
        {R"([{"type": "ItemsDynamicWeight", "trait": "Fire", "extraWeightPerItem": 2, "hasNotWeightValue": 9}])", 5},
        {R"([{"type": "ItemsDynamicWeight", "trait": "Ice", "extraWeightPerItem": 2, "hasNotWeightValue": -0.5}])",
         0.5f},
        {R"([{"type": "ItemsDynamicWeight", "trait": "Haste", "extraWeightPerItem": 2}])", 3},
        {R"([{"type": "LevelDynamicWeight", "dynamicWeightByLevelData": [{"level": 3, "weight": 9}, {"level": 5, "weight": 3}]}])",
         4},
        {R"([{"type": "LevelDynamicWeight", "dynamicWeightByLevelData": [{"level": 3, "weight": 9}]}])", 1},
        {R"([{"type": "CurrentPerksDynamicWeight", "dynamicWeightByPerkData": [{"perk": 1101, "weight": 1.5}]}])", 4},
    };
    for (auto& each : cases) EXPECT_EQ(Weighted(each.weights)->GetDynamicSum(*hero), each.sum) << each.weights;

    // A perk that weighs nothing never comes.
    SetUpBattle(hero, Meet({"MossSnail"}));
    auto never =
        Weighted(R"([{"type": "LevelDynamicWeight", "dynamicWeightByLevelData": [{"level": 5, "weight": -1}]}])");
    SeededRandom random(4);
    for (int i = 0; i < 50; i++) EXPECT_EQ(DynamicWeightManager::GetRandomPerk({never, stackable}, random), stackable);
}
