/*
 * Gathers figures about runs from the game's events, in three layers. Each battle adds its cost to
 * the current map, the end of a map moves that map into the current run, and the end of a run
 * moves the run into the list, which is then saved as text. The flag isMapNoted keeps a map from
 * being added twice, since the end of the map and the end of the run can both come for the last
 * one.
 */
#include "devtools/run_gatherer_manager.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "engine/storage/preferences.h"
#include "items/item_data.h"
#include "perks/powerups/perk.h"
#include "zones/zone_definition.h"

REFLECTION(GathererEnemyDamage, void, enemyName, damage)
REFLECTION(GathererMapData, void, enemyDamages, currentDeck, inventoryIDs, itemSlotX, itemSlotY, perks, playerLevel,
           playerHP, playerMaxHP)
REFLECTION(GathererRunData, void, won, zone, maps, shrineUpgrade)
REFLECTION_TYPE(RunGathererManager, Component)

static constexpr const char* dataKey = "GathererData";

static float HeroHP() { return BattleManager::Instance()->Player->currentStats->CurrentHP; }

// What scenes tell arrives here too, once.
void RunGathererManager::Awake() {
    ClaimInstance(this);
    auto& bus = Game().persistentEventSystem;
    bus.AddEventListener<OnRunRestarted>(this, &RunGathererManager::OnRunRestartedHandler);
    bus.AddEventListener<EnterMapEvent>(this, &RunGathererManager::OnEnterMapHandler);
    bus.AddEventListener<StartBattleEvent>(this, &RunGathererManager::OnStartBattleHandler);
    bus.AddEventListener<EndBattleEvent>(this, &RunGathererManager::OnEndBattleHandler);
    bus.AddEventListener<OnMapCompleted>(this, &RunGathererManager::OnMapCompletedHandler);
    // The event's type follows from the handler's parameter here. The handlers above take none, so
    // theirs has to be spelled out.
    bus.AddEventListener(this, &RunGathererManager::OnRunCompletedHandler);
}

void RunGathererManager::DeleteData() {
    Preferences::Delete(dataKey);
    allRuns.clear();
}

void RunGathererManager::OnRunRestartedHandler() {
    // Drops what was gathered of the run that was given up; finished runs stay in the list.
    currentRun = {};
    currentMap = {};
}

void RunGathererManager::OnStartBattleHandler() {
    if (!Game().IsPlayingTutorial()) playerHPOnBattleStart = HeroHP();
}

void RunGathererManager::OnEndBattleHandler() {
    auto& game = Game();
    if (game.IsPlayingTutorial() || !game.EncounterData) return;
    std::string names;
    for (auto& enemy : game.EncounterData->EnemyBrainInstance) names += (names.empty() ? "" : "/") + enemy->enemyName;
    // The difference is end minus start: from 30 down to 22 gives -8, and healing in battle counts
    // against the loss. It relies on the start of the same battle having been noted.
    currentMap.enemyDamages.push_back({names, HeroHP() - playerHPOnBattleStart});
}

// Behind the last door the run has ended before the map has.
void RunGathererManager::OnMapCompletedHandler() {
    if (!isMapNoted) AddMapData();
}

void RunGathererManager::OnRunCompletedHandler(const OnRunCompleted& onRunCompleted) {
    if (!isMapNoted) AddMapData();
    currentRun.shrineUpgrade = TownHall().isShrineUpgraded();
    currentRun.won = onRunCompleted.won;
    if (auto zone = Game().CurrentZoneDefinition()) currentRun.zone = zone->zoneName;
    // The exchange leaves an empty run behind, so the next one starts without old maps.
    allRuns.push_back(std::exchange(currentRun, {}));
    // Writes the whole list under the same key each time, not just the newest run.
    Preferences::SetText(dataKey, ToSaveText(allRuns));
}

void RunGathererManager::AddMapData() {
    // Both the flag and the emptied map come before the check for a hero. Even when there is none,
    // the battles of this map can't slip into the next one.
    isMapNoted = true;
    auto map = std::exchange(currentMap, {});
    auto* hero = Game().RealCurrentPlayerState();
    if (!hero) return;
    auto& stats = hero->baseStats;
    map.playerLevel = stats.Level;
    map.playerHP = stats.CurrentHP;
    map.playerMaxHP = stats.MaxHP();
    map.currentDeck = stats.EnergyDeckStored;
    for (auto& perk : stats.allCurrentPerks) map.perks.push_back(perk->ID);
    for (auto& item : hero->currentInventory->itemData) {
        // The three lists grow together, so that one index means the same card in all of them.
        map.inventoryIDs.push_back(item.id);
        map.itemSlotX.push_back(int(item.slot.x));
        map.itemSlotY.push_back(int(item.slot.y));
    }
    currentRun.maps.push_back(std::move(map));
}
