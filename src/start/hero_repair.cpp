/*
 * Mends a saved hero in place, in one way for each kind of run. MendHero gives all of them sound
 * stats, and the three public functions then set right the land, level and map of their own kind.
 * Where the answer is false, the hero has not been changed, and the caller decides what becomes of
 * him.
 */
#include "start/hero_repair.h"

#include "arena/arena_manager.h"
#include "arena/arena_shop.h"
#include "classes/class_scriptable.h"
#include "core/arena_records.h"
#include "core/game_manager.h"
#include "core/run_mode_records.h"
#include "engine/random.h"
#include "engine/text/letter_case.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

// What no hero can fight without comes from his class.
void MendHero(PlayerStateData& hero, RunKind kind, const ClassScriptable& heroClass) {
    hero.Class = NameOf(heroClass.Class);
    hero.SetKind(kind);
    // The sign goes first, then it is rounded up: -2.5 becomes 3.
    hero.Gold = std::ceil(std::abs(hero.Gold)); // older versions paid half coins

    auto& stats = hero.currentStats;
    auto& fresh = heroClass.baseStats;
    stats.Level = std::max(stats.Level, 1);
    if (stats.BaseEnergyDraw <= 0) stats.BaseEnergyDraw = fresh.BaseEnergyDraw;
    if (stats.EnergyDeckStored.empty()) stats.EnergyDeckStored = fresh.EnergyDeckStored;
    // Remembered before the maximum is replaced, because afterwards nothing would show that his
    // life has to be filled up too.
    bool hasNoLife = stats.BaseMaxHp <= 0;
    if (hasNoLife) stats.BaseMaxHp = fresh.BaseMaxHp;
    if (hasNoLife || hero.Rules().fightsFresh) stats.CurrentHP = stats.MaxHP();
    // One who may get up again is asked on the map. Any other would have been saved as finished, had he fallen.
    if (stats.CurrentHP <= 0 && (!hero.Rules().mayRise || hero.hasResurrected)) stats.CurrentHP = 1;
}

// Letter case doesn't matter, and the word may stand anywhere in the name.
bool IsBossMap(const std::string& name) { return LowerCase(name).find("boss") != std::string::npos; }

// The tutorial's land is for the story alone. Any other must lie in one of the groups, so one that
// can be found by name may still be refused.
bool IsLandFor(RunKind kind, const Shared<ZoneDefinition>& zone) {
    auto& zones = *ZoneManager::Instance();
    if (zone == zones.tutorialZoneDefinition) return kind == RunKind::Story;
    return std::ranges::any_of(zones.allZones, [&](auto& group) { return std::ranges::count(group->zones, zone) > 0; });
}

} // namespace

bool HeroRepair::MendRunInALand(PlayerStateData& hero, RunKind kind) {
    auto zone = ZoneManager::Instance()->GetZoneByName(hero.zoneLevel);
    if (!zone || !IsLandFor(kind, zone)) return false;
    MendHero(hero, kind, *Game().GetDeravClass(hero.Class));

    int levels = int(zone->mapDefinitions.size());
    hero.mapLevel = std::max(hero.mapLevel, 0);
    // With 3 map definitions, level 4 is beyond and goes back to 3 on the first boss map. A boss
    // map at level 1 is too early and gives way to a random large map at level 1. A boss map at
    // level 3 stays.
    bool isBeyond = hero.mapLevel > levels, isTooEarly = IsBossMap(hero.currentMapData) && hero.mapLevel < levels;
    auto& maps = isBeyond ? zone->bossMaps : zone->largeMaps;
    // With no map to put in its place, he keeps the one he has and the run still goes on.
    if (!(isBeyond || isTooEarly) || maps.empty()) return true;
    hero.LeaveMap();
    hero.mapLevel = std::min(hero.mapLevel, levels);
    hero.currentMapData = (isBeyond ? maps.front() : Chance::Of(maps))->name;
    return true;
}

void HeroRepair::MendClimb(TowerState& tower) {
    auto& champion = *tower.Champion;
    MendHero(champion, RunKind::Tower, *Game().GetDeravClass(champion.Class));
    // A modifier of 0 is taken out wherever it stands in the list.
    std::erase(champion.CurrentModifiers, 0);
    champion.mapLevel = 0; // a climb counts floors
    tower.CurrentFloor = std::max(tower.CurrentFloor, 0);
    tower.TotalResets = std::max(tower.TotalResets, 0);

    auto& towers = TowerManager::Instance()->allTowerZonesByDifficulty;
    // With 3 towers, a difficulty of 7 becomes 2 and -1 becomes 0, so it can serve as an index.
    tower.TowerDifficultyLevel = std::clamp(tower.TowerDifficultyLevel, 0, int(towers.size()) - 1);
    auto& own = *towers[size_t(tower.TowerDifficultyLevel)];
    // Until his climb begins he stands in the land that he has won.
    bool isKnown = bool(ZoneManager::Instance()->GetZoneByName(champion.zoneLevel));
    if (tower.Initialized || !isKnown) champion.zoneLevel = own.name;
}

bool HeroRepair::MendArenaRun(ArenaState& arena) {
    auto& hero = *arena.playerStateData;
    // Arena classes are looked up by the arena itself, not among those of the lands.
    auto heroClass = ArenaManager::FindClass(hero.Class);
    if (!heroClass) return false;
    MendHero(hero, RunKind::Arena, *heroClass);
    hero.zoneLevel = ZoneManager::Instance()->ArenaZone->name;
    hero.mapLevel = 0;
    arena.arenaLevel = std::clamp(arena.arenaLevel, 0, ArenaManager::TOTAL_ROUNDS);
    // Only cuts off what is too much; a shorter row isn't filled up.
    for (auto* offers : {&arena.savedShopData, &arena.frozenItemsData})
        offers->resize(std::min(offers->size(), ArenaShop::size));
    return true;
}
