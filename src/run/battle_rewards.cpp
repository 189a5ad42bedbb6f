/*
 * Works out what a victory brings and changes the hero and the encounter on the way. Take first
 * settles curses and trapped enemies, then gathers the possible drops, draws one, counts
 * experience and gold, and finally tries to hand over the item. Drops and gold draw from separate
 * seeded streams, so the number and order of draws in each must stay the same for a seed to give
 * the same rewards.
 */
#include "run/battle_rewards.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/quest_events.h"
#include "core/seeded_systems.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

namespace {

using Enemies = std::vector<std::shared_ptr<EnemyAIBase>>;

// Maps a random number onto a range in a straight line: 0.25 between 10 and 20 gives 12.5.
float Range(SeededRandom& random, float min, float max) { return min + float(random.NextDouble()) * (max - min); }

// The item itself, or a choice of all that could have been dropped. Answers whether there was room for it.
bool TakeDrop(PlayerState& hero, const std::vector<EnemyDropChance>& drops, VictoryPopupData& data) {
    // With this perk the drawn item is dropped in favour of a list with each possible item once.
    // Nothing has to fit into the inventory yet, so the answer is that there was room.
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
void LiftCurse(PlayerStateData& champion, const ZoneDefinition* zone, const Enemies& enemies) {
    auto* tower = dynamic_cast<const TowerZoneDefinition*>(zone);
    auto isElite = [](auto& enemy) { return enemy->enemyType == EnemyType::Elite; };
    // One curse for the battle, however many elites stood in it.
    if (tower && tower->EliteRemoveCurses && std::any_of(enemies.begin(), enemies.end(), isElite))
        champion.pendingModifiersToRemove++;
}

// Who is trapped in the book brings neither things nor gold.
void LeaveOutTrapped(const PlayerState& hero, Enemies& enemies) {
    if (hero.playerClass != NameOf(PlayerClass::NECROMANCER)) return;
    for (auto& soul : hero.PendingNecronomiconTrappedSouls) {
        // Each soul takes out one enemy at most: with two enemies of ID 7 and one such soul, one
        // still brings rewards. The list belongs to the encounter, so the removal lasts beyond
        // this call.
        auto trapped =
            std::find_if(enemies.begin(), enemies.end(), [&](auto& enemy) { return enemy->enemyID == soul.MonsterID; });
        if (trapped != enemies.end()) enemies.erase(trapped);
    }
}

// All that they could leave behind; the run remembers it, too.
std::vector<EnemyDropChance> DropsOf(const Enemies& enemies, PlayerState& hero) {
    std::vector<EnemyDropChance> drops;
    hero.PendingBattlePotentialRewards.clear();
    for (auto& enemy : enemies) {
        // An enemy without drops still gets its entry, with an empty list.
        auto& pending = hero.PendingBattlePotentialRewards.emplace_back();
        pending.enemyID = enemy->enemyID;
        if (!enemy->rewards.drops) continue;
        for (auto& drop : enemy->rewards.drops->drops) {
            pending.drops.push_back({drop.chance, drop.item->ItemID});
            // Repeats are kept, so an item that two enemies carry has both chances in the draw.
            drops.push_back(drop);
        }
    }
    return drops;
}

Shared<ItemScriptable> Draw(const std::vector<EnemyDropChance>& drops, SeededRandom& random) {
    float total = 0, passed = 0;
    for (auto& drop : drops) total += drop.chance;
    float roll = Range(random, 0, total);
    // The chances are weights and needn't add up to 1. With 1 and 3 the total is 4; a roll of 2.5
    // passes the first and falls to the second. An empty list gives null but still uses up a
    // number of the stream.
    auto won = std::find_if(drops.begin(), drops.end(), [&](auto& drop) { return roll < (passed += drop.chance); });
    return won == drops.end() ? nullptr : won->item;
}

void CountExperience(const PlayerState& hero, VictoryPopupData& data) {
    auto& record = Game().CurrentPlayerState();
    bool isClimb = record && record->isChampion;
    // The 1 is added only outside a climb: map level 4 gives 5, while a climb counts the height
    // alone.
    data.earnedExp = isClimb ? TowerManager::Height() : (record ? record->mapLevel : 0) + 1;
    if (auto zone = Game().CurrentZoneDefinition()) data.earnedExp += zone->extraEXP;
    data.prevLevel = hero.baseStats.Level;
    data.currentExp = hero.EXP;
    data.totalExpToLevelUp = hero.ExperienceToLevelUp();
    // Only announces the next level; the hero's level and experience stay unchanged here.
    if (data.earnedExp + data.currentExp >= data.totalExpToLevelUp)
        QuestEvents::Instance()->OnReachedLevel.Raise(data.prevLevel + 1);
}

void CountGold(const PlayerState& hero, const Enemies& enemies, SeededRandom& random, VictoryPopupData& data) {
    int least = 0, most = 0;
    for (auto& enemy : enemies) {
        least += enemy->rewards.minGold;
        most += enemy->rewards.maxGold;
    }
    auto zone = Game().CurrentZoneDefinition();
    float gold = std::nearbyint(Range(random, float(least), float(most + 1)));
    data.prevGold = hero.Gold;
    // The zone's bonus is a fraction and is rounded by itself: 15 gold with 0.2 gives 15 + 3 = 18.
    data.earnedGold = gold + std::nearbyint(gold * (zone ? zone->extraGoldRewardPercent : 0));
    if (!hero.baseStats.HasGreedyPerk()) return;
    for (auto& powerUp : hero.baseStats.GetAllMapPowerUps())
        if (auto* greed = dynamic_cast<const GreedyPowerUp*>(powerUp.get())) {
            // Holds only what comes on top: 18 gold at a multiplier of 1.5 gives 9. The first such
            // power-up counts.
            data.extraEarnedGold = std::nearbyint(data.earnedGold * greed->EncounterGoldMultiplier() - data.earnedGold);
            return;
        }
}

} // namespace

VictoryPopupData BattleRewards::Take(EncounterData& encounter, PlayerState& hero, SeedSubSystem& random,
                                     bool& hasRoom) {
    auto& record = Game().CurrentPlayerState();
    auto& enemies = encounter.EnemyBrainInstance;
    // Comes before the trapped are left out, so an elite whose soul is trapped still lifts a
    // curse.
    if (record && record->isChampion) LiftCurse(*record, Game().CurrentZoneDefinition().get(), enemies);
    LeaveOutTrapped(hero, enemies);

    // Streams that nothing else in a battle draws from: however it was fought, the rewards are the same.
    VictoryPopupData data;
    auto drops = DropsOf(enemies, hero);
    data.rewardItem = Draw(drops, random.DropsSeededSystem.Random);
    CountExperience(hero, data);
    CountGold(hero, enemies, random.ResourcesSeededSystem.Random, data);
    // Has to follow the draw, because it may clear the drawn item.
    hasRoom = TakeDrop(hero, drops, data);
    return data;
}
