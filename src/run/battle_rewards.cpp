#include "run/battle_rewards.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/seeded_systems.h"
#include "items/item_scriptable.h"
#include "map/zone_definition.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"

namespace {

GameManager& Game() { return *GameManager::Instance(); }

float Range(SeededRandom& random, float min, float max) { return min + float(random.NextDouble()) * (max - min); }

// The item itself, or a choice of all that could have been dropped. Answers whether there was room for it.
bool TakeDrop(PlayerState& run, const std::vector<EnemyDropChance>& drops, VictoryPopupData& data) {
    if (run.baseStats.HasScavengerPerk() && !drops.empty()) {
        auto& options = run.PendingBattleRewardsPickItemOptions;
        options.clear();
        for (auto& drop : drops)
            if (std::find(options.begin(), options.end(), drop.item->ItemID) == options.end())
                options.push_back(drop.item->ItemID);
        data.rewardItem = nullptr;
    }
    return !data.rewardItem || run.AddItem(*data.rewardItem, false, false);
}

} // namespace

int BattleRewards::ExperienceToLevelUp(const PlayerState& run) {
    auto definition = run.currentClassData();
    if (!definition || definition->LevelThresholds.empty()) return 0;
    auto& thresholds = definition->LevelThresholds;
    return thresholds[std::min(thresholds.size(), size_t(std::max(run.baseStats.Level, 1))) - 1];
}

VictoryPopupData BattleRewards::Take(PlayerState& run, ::EncounterData& encounter, SeedSubSystem& random,
                                     bool& hasRoom) {
    auto& record = Game().CurrentPlayerState();
    auto zone = Game().CurrentZoneDefinition();
    auto& enemies = encounter.EnemyBrainInstance;

    // Who is trapped in the book brings neither things nor gold.
    if (run.playerClass == NameOf(PlayerClass::NECROMANCER))
        for (auto& soul : run.PendingNecronomiconTrappedSouls) {
            auto trapped = std::find_if(enemies.begin(), enemies.end(),
                                        [&](auto& enemy) { return enemy->enemyID == soul.MonsterID; });
            if (trapped != enemies.end()) enemies.erase(trapped);
        }

    std::vector<EnemyDropChance> drops;
    int minGold = 0, maxGold = 0;
    run.PendingBattlePotentialRewards.clear();
    for (auto& enemy : enemies) {
        auto& reward = enemy->rewards;
        minGold += reward.minGold;
        maxGold += reward.maxGold;
        auto& pending = run.PendingBattlePotentialRewards.emplace_back();
        pending.enemyID = enemy->enemyID;
        if (!reward.drops) continue;
        for (auto& drop : reward.drops->drops) {
            pending.drops.push_back({drop.chance, drop.item->ItemID});
            drops.push_back(drop);
        }
    }

    // Streams that nothing else in a battle draws from: however it was fought, the rewards are the same.
    float total = 0, passed = 0;
    for (auto& drop : drops) total += drop.chance;
    float roll = Range(random.DropsSeededSystem.Random, 0, total);
    auto won = std::find_if(drops.begin(), drops.end(), [&](auto& drop) { return roll < (passed += drop.chance); });

    VictoryPopupData data;
    if (won != drops.end()) data.rewardItem = won->item;
    int extraExperience = zone ? zone->extraEXP : 0;
    if (record && record->isChampion) Game().features.addClimbedFloors.Raise(data.earnedExp);
    else data.earnedExp = (record ? record->mapLevel : 0) + 1;
    data.earnedExp += extraExperience;
    data.prevLevel = run.baseStats.Level;
    data.currentExp = run.EXP;
    data.totalExpToLevelUp = ExperienceToLevelUp(*Game().playerState);
    if (data.earnedExp + data.currentExp >= data.totalExpToLevelUp)
        QuestEvents::Instance()->OnReachedLevel.Raise(data.prevLevel + 1);

    data.prevGold = run.Gold;
    auto& resources = random.ResourcesSeededSystem.Random;
    float gold = std::nearbyint(Range(resources, float(minGold), float(maxGold + 1)));
    data.earnedGold = gold + std::nearbyint(gold * (zone ? zone->extraGoldRewardPercent : 0));
    if (run.baseStats.HasGreedyPerk())
        for (auto& powerUp : run.baseStats.GetAllMapPowerUps())
            if (auto* greed = dynamic_cast<const GreedyPowerUp*>(powerUp.get())) {
                data.extraEarnedGold = data.earnedGold * greed->EncounterGoldMultiplier() - data.earnedGold;
                break;
            }

    hasRoom = TakeDrop(run, drops, data);
    return data;
}
