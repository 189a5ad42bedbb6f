/*
 * Turns an authored enemy into one ready for a battle. After reading, AfterRead fills in missing
 * names and lengthens the ladder of levels by the growth steps. CreateInstance then picks a step
 * for zone and map and returns a fresh copy with stats, rewards and inventory, or wraps a saved
 * hero as an opponent. InitDeck comes last, once baseStats is set.
 */
#include "battle/combatants/enemy_ai_base.h"

#include "battle/combatants/enemy_strength.h"
#include "battle/energy/energy_manager.h"
#include "classes/class_scriptable.h"
#include "core/player_state.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "zones/zone_definition.h"

REFLECTION(EnemyDropChance, void, chance, item)
REFLECTION_TYPE(EnemyDrops, Definition, drops)
REFLECTION(EnemyReward, void, minGold, maxGold, drops)
REFLECTION(EnemyLevelStats, void, Level, rewards, stats, currentInventory)
REFLECTION(EnemyGrowthStep, void, Level, draws, deck, gold, traits)
REFLECTION_TYPE(EnemyGrowth, Definition, steps)
REFLECTION_TYPE(EnemyAIBase, Definition, enemyID, enemyName, showInBestiary, canBeCaptured, enemyToCapture, home,
                homeOnce, enemyType, localizedEnemyName, localizedEnemyDescription, alliesDefinition, baseStatsPerLevel,
                growth, traits, enemyClass)
REFLECTION_TYPE(BasicDerav, EnemyAIBase)

static EnemyLevelStats Grow(const EnemyLevelStats& first, const EnemyGrowthStep& growth) {
    // Starts from the first step each time, so growth does not pile up: with 10 gold, factors of 2
    // and 3 give 20 and 30, not 60.
    auto step = first;
    step.Level = growth.Level;
    step.stats.BaseEnergyDraw += growth.draws;
    step.stats.AddPerk(growth.traits);
    auto& deck = first.stats.EnergyDeckStored;
    // Ten energies with a factor of 1.5 make 15, the first five being repeated. A factor below 1
    // removes nothing, and an empty deck stays empty because the loop never runs.
    size_t size = size_t(std::nearbyint(float(deck.size()) * growth.deck));
    for (size_t i = deck.size(); i < size; i++) step.stats.EnergyDeckStored.push_back(deck[i % deck.size()]);
    step.rewards.minGold = int(std::nearbyint(float(first.rewards.minGold) * growth.gold));
    step.rewards.maxGold = int(std::nearbyint(float(first.rewards.maxGold) * growth.gold));
    return step;
}

// Each default builds on the one before: an asset named Wolf without further names gets Wolf as
// enemyID and enemyName, and Wolf_desc as the key of its description.
void EnemyAIBase::AfterRead() {
    if (enemyID.empty()) enemyID = name;
    if (enemyName.empty()) enemyName = enemyID;
    if (!localizedEnemyName) localizedEnemyName = {"Enemies", enemyName, {}};
    if (!localizedEnemyDescription) localizedEnemyDescription = {"Enemies", enemyName + "_desc", {}};
    // Has to precede the growth, since Grow copies the first step and adds its own traits to
    // these.
    for (auto& step : baseStatsPerLevel) step.stats.allCurrentPerks = traits;
    if (!growth || baseStatsPerLevel.empty()) return;
    // A copy, because push_back may move the vector's elements while Grow still reads the first
    // one.
    auto first = baseStatsPerLevel[0];
    // Compares with the last step so far, which keeps the ladder ascending. After authored levels
    // 1 and 5, growth steps 4, 8 and 12 add only 8 and 12.
    for (auto& step : growth->steps)
        if (step.Level > baseStatsPerLevel.back().Level) baseStatsPerLevel.push_back(Grow(first, step));
}

static void TakeCurses(CharacterStats& stats, const EnemyStrength& strength) {
    stats.AddTemporalPerks(strength.perksOfCurses);
    // Refilled after the perks are added, since they may change the maximum.
    stats.CurrentHP = stats.MaxHP();
}

std::shared_ptr<EnemyAIBase> EnemyAIBase::CreateInstance(const EnemyAIBase& enemyTemplate,
                                                         const EnemyStrength& strength,
                                                         std::optional<int> strengthLevel) {
    auto* zone = strength.zone;
    int level = strength.mapLevel + (zone ? zone->enemyStartingLevel : 0);
    auto& ladder = enemyTemplate.baseStatsPerLevel;
    if (ladder.empty()) throw std::runtime_error("the enemy " + enemyTemplate.path + " has no level");
    auto* step = &ladder[0];
    // Takes the last step not above the level. Map level 3 and a zone start of 4 give 7, which on
    // a ladder of 1, 5 and 10 picks 5; a level below the first step still gets the first.
    for (size_t i = 1; i < ladder.size() && ladder[i].Level <= level; i++) step = &ladder[i];
    // With level 7 and two floors climbed this is 10. It scales the stats within a zone and does
    // not affect the step; strengthLevel replaces it when given.
    int statLevel = level + 1 + strength.floorsClimbed;

    auto enemy = Copy(enemyTemplate);
    enemy->baseStats = std::make_shared<CharacterStats>(
        zone ? step->stats.CloneApplyZoneDefinition(*zone, strengthLevel.value_or(statLevel)) : step->stats.Clone());
    TakeCurses(*enemy->baseStats, strength);
    enemy->rewards = step->rewards;
    enemy->currentInventory = ItemData::CreateInstance({3, 2}, step->currentInventory);
    return enemy;
}

// Stats are cloned, but the inventory is shared with the saved hero. The enemyName stays empty,
// which Enemy::ViewPrefab relies on. The state is moved in last, after everything else has been
// read from it.
std::shared_ptr<EnemyAIBase> EnemyAIBase::CreateInstance(std::shared_ptr<PlayerState> savedHero,
                                                         const EnemyStrength& strength) {
    auto enemy = std::make_shared<EnemyAIBase>();
    enemy->baseStats = std::make_shared<CharacterStats>(savedHero->baseStats.Clone());
    TakeCurses(*enemy->baseStats, strength);
    enemy->baseStats->Level = 1;
    enemy->currentInventory = savedHero->currentInventory;
    enemy->enemyID = savedHero->id;
    enemy->playerState = std::move(savedHero);
    return enemy;
}

void EnemyAIBase::InitDeck() {
    for (auto type : baseStats->EnergyDeckStored) EnergyDeck.push_back(EnergyManager::Instance().GetEnergy(type, ""));
}
