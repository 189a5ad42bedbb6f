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
#include "run/run.h"

namespace {

GameManager& Game() { return *GameManager::Instance(); }

float Range(SeededRandom& random, float min, float max) { return min + float(random.NextDouble()) * (max - min); }

// The item itself, or a choice of all that could have been dropped. Answers whether there was room for it.
bool TakeDrop(PlayerState& hero, const std::vector<EnemyDropChance>& drops, VictoryPopupData& data) {
    if (hero.baseStats.HasScavengerPerk() && !drops.empty()) {
        auto& options = hero.PendingBattleRewardsPickItemOptions;
        options.clear();
        for (auto& drop : drops)
            if (std::find(options.begin(), options.end(), drop.item->ItemID) == options.end())
                options.push_back(drop.item->ItemID);
        data.rewardItem = nullptr;
    }
    return !data.rewardItem || hero.AddItem(*data.rewardItem, false, false);
}

// Elite guards of some towers take a curse with them.
void LiftCurse(PlayerStateData& champion, const ZoneDefinition* zone,
               const std::vector<std::shared_ptr<EnemyAIBase>>& enemies) {
    auto* tower = dynamic_cast<const TowerZoneDefinition*>(zone);
    auto isElite = [](auto& enemy) { return enemy->enemyType == EnemyType::Elite; };
    if (tower && tower->EliteRemoveCurses && std::any_of(enemies.begin(), enemies.end(), isElite))
        champion.pendingModifiersToRemove++;
}

} // namespace

int BattleRewards::ExperienceToLevelUp(const PlayerState& hero) {
    auto definition = hero.currentClassData();
    if (!definition || definition->LevelThresholds.empty()) return 0;
    auto& thresholds = definition->LevelThresholds;
    return thresholds[std::min(thresholds.size(), size_t(std::max(hero.baseStats.Level, 1))) - 1];
}

VictoryPopupData BattleRewards::Take(const Run& run, PlayerState& hero, SeedSubSystem& random, bool& hasRoom) {
    auto& record = Game().CurrentPlayerState();
    auto zone = Game().CurrentZoneDefinition();
    auto& enemies = run.encounter->EnemyBrainInstance;
    if (record && record->isChampion) LiftCurse(*record, zone.get(), enemies);

    // Who is trapped in the book brings neither things nor gold.
    if (hero.playerClass == NameOf(PlayerClass::NECROMANCER))
        for (auto& soul : hero.PendingNecronomiconTrappedSouls) {
            auto trapped = std::find_if(enemies.begin(), enemies.end(),
                                        [&](auto& enemy) { return enemy->enemyID == soul.MonsterID; });
            if (trapped != enemies.end()) enemies.erase(trapped);
        }

    std::vector<EnemyDropChance> drops;
    int minGold = 0, maxGold = 0;
    hero.PendingBattlePotentialRewards.clear();
    for (auto& enemy : enemies) {
        auto& reward = enemy->rewards;
        minGold += reward.minGold;
        maxGold += reward.maxGold;
        auto& pending = hero.PendingBattlePotentialRewards.emplace_back();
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
    data.prevLevel = hero.baseStats.Level;
    data.currentExp = hero.EXP;
    data.totalExpToLevelUp = ExperienceToLevelUp(*run.hero);
    if (data.earnedExp + data.currentExp >= data.totalExpToLevelUp)
        QuestEvents::Instance()->OnReachedLevel.Raise(data.prevLevel + 1);

    data.prevGold = hero.Gold;
    auto& resources = random.ResourcesSeededSystem.Random;
    float gold = std::nearbyint(Range(resources, float(minGold), float(maxGold + 1)));
    data.earnedGold = gold + std::nearbyint(gold * (zone ? zone->extraGoldRewardPercent : 0));
    if (hero.baseStats.HasGreedyPerk())
        for (auto& powerUp : hero.baseStats.GetAllMapPowerUps())
            if (auto* greed = dynamic_cast<const GreedyPowerUp*>(powerUp.get())) {
                data.extraEarnedGold = data.earnedGold * greed->EncounterGoldMultiplier() - data.earnedGold;
                break;
            }

    hasRoom = TakeDrop(hero, drops, data);
    return data;
}
