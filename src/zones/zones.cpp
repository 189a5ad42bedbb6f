/*
 * Lists the members that reflection knows of the zone types, makes the working copies that maps
 * and climbs draw from, and answers which zones are open or won. ZoneManager::Awake fills the maps
 * of names from the lists of areas and single zones, so a lookup by name finds nothing before it
 * has run. The question whether something is open runs from an area to its zones and on to the
 * account's purchases in the town hall.
 */
#include "battle/combatants/enemy_ai_base.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/condition.h"
#include "engine/log.h"
#include "events/map_event_asset.h"
#include "map/map_scenery.h"
#include "zones/zone_manager.h"

REFLECTION(RangeValue, void, min, max)
REFLECTION(WeightedEncounterTile, void, enemy, companionCount, weight)
REFLECTION(WeightedCustomTile, void, customPopup, weight)
REFLECTION(WeightedEventTile, void, mapEvent, weight)
REFLECTION(ResourceRandomQuantity, void, resourceDefinition, amountRange)
REFLECTION(WeightedResourceTile, void, customPopup, weight)
REFLECTION(WeightedRarity, void, rarity, weight)

REFLECTION_TYPE(GeneratedMapData, Definition, mapTemplate)
REFLECTION_TYPE(ZoneLevelDefinition, Definition, useThisMap, mapSize, extraEnemyCount, encounterTiles, doubleEnemies,
                tripleEnemies, customPopupsCount, customTiles, eventCount, eventFolders, resourcesTilesCount,
                resourceTiles)
REFLECTION_TYPE(ZoneDefinition, Definition, ExtraEnemiesForBestiary, zoneDifficultyIcon, zoneView, zoneName, zoneTitle,
                zoneDescription, zoneWeatherTemplate, light, mapPlace, defaultEnviroment,
                playerMapCharacterViewTemplate, mapDefinitions, smallMaps, largeMaps, bossMaps, unlockUpgrade,
                enemiesHaveShrineUpgradeActive, enemyStartingLevel, enemyExtraEnergies, extraFlatHP,
                extraHPPercentPerLevel, extraEXP, extraGoldRewardPercent, extraShopPricePercent,
                weightedRarityChestList, allRarityModifiers)
REFLECTION_TYPE(TowerZoneDefinition, ZoneDefinition, allPossibleEnemies, allPossibleBosses, allPossibleEliteEnemies,
                finalBoss, eventFolders, EliteRemoveCurses)
REFLECTION_TYPE(ZoneGroupDefinition, Definition, bestiaryStepsToUnlock, requiredZoneGroup, zones, zoneIcon,
                zoneGroupName, zoneGroupNameLocalizedString)
REFLECTION_TYPE(ZoneManager, Component, allZones, TowerZones, TowerZoneEntrance, ArenaZone, tutorialZoneDefinition)

static WeightedList<WeightedEventTile> EventsIn(const std::vector<std::string>& folders) {
    // Gathers the events of all folders into one list and skips those without a positive weight:
    // weights 3, 0 and 1 give two entries. The entries are new objects with the weight copied in,
    // so a change to an entry's weight leaves the event asset as it is. A folder named twice adds
    // its events twice.
    WeightedList<WeightedEventTile> events;
    for (auto& folder : folders)
        for (auto& event : Definitions::Folder<MapEventAsset>(folder))
            if (event->weight > 0) events.Add(std::make_shared<WeightedEventTile>(event, event->weight));
    return events;
}

std::shared_ptr<ZoneLevelDefinition> ZoneLevelDefinition::Clone() const {
    // The weighted lists hold their entries through shared pointers, so they are cloned one by one
    // below; otherwise draws that change an entry could reach the asset.
    auto clone = Copy(*this);
    clone->encounterTiles = encounterTiles.Clone();
    clone->customTiles = customTiles.Clone();
    // Built from the folders instead of copied: eventsTiles is not among the reflected members, so
    // an asset names folders and not events.
    clone->eventsTiles = EventsIn(eventFolders);
    clone->resourceTiles = resourceTiles.Clone();
    return clone;
}

bool ZoneDefinition::IsUnlocked() const { return ZoneManager::IsUnlocked(*this); }

const Shared<GeneratedMapData>& ZoneDefinition::GetMap(std::string_view mapName) const {
    // Small maps come first, then large ones, then boss maps; if a name occurs twice, the earlier
    // one is returned. The result refers to an element of the zone's own list and is good only as
    // long as that list stays unchanged.
    for (auto* maps : {&smallMaps, &largeMaps, &bossMaps})
        for (auto& map : *maps)
            if (map->name == mapName) return map;
    throw std::runtime_error("Map " + std::string(mapName) + " Not Found.");
}

// Covers the same four lists that Clone gives entries of their own. On the asset itself this would
// touch the shared entries, and a list added here needs a clone there too.
void TowerZoneDefinition::ResetWeights() {
    allPossibleEnemies.ResetWeights();
    allPossibleEliteEnemies.ResetWeights();
    allPossibleBosses.ResetWeights();
    allMapEvents.ResetWeights();
}

std::shared_ptr<TowerZoneDefinition> TowerZoneDefinition::Clone() const {
    auto clone = Copy(*this);
    clone->allPossibleEnemies = allPossibleEnemies.Clone();
    clone->allPossibleBosses = allPossibleBosses.Clone();
    clone->allPossibleEliteEnemies = allPossibleEliteEnemies.Clone();
    // Read from the folders at this moment, as for ZoneLevelDefinition; whatever allMapEvents held
    // in the original is replaced.
    clone->allMapEvents = EventsIn(eventFolders);
    return clone;
}

bool ZoneGroupDefinition::IsUnlocked() const {
    // One open zone is enough; an area without zones counts as locked.
    return std::any_of(zones.begin(), zones.end(), [](auto& zone) { return zone->IsUnlocked(); });
}
// Looks one area back and no further: the area before must be open itself, not merely known. An
// area that requires none is known from the start.
bool ZoneGroupDefinition::IsKnown() const { return !requiredZoneGroup || requiredZoneGroup->IsUnlocked(); }

void ZoneManager::Awake() {
    ClaimInstance(this);
    auto add = [&](const std::string& name, const Shared<ZoneDefinition>& zone) {
        // emplace leaves an existing entry alone, so the first zone of a name stays and the later
        // one is only logged.
        if (zone && !zoneDefinitionsMap.emplace(name, zone).second)
            Log::Error(zone->path + " is left out: there is another zone \"" + name + "\"");
    };
    for (auto& group : allZones) {
        // An area with a name already taken is missing from the map of areas, yet its zones are
        // still added below.
        if (!allZonesByNameMap.emplace(group->zoneGroupName, group).second)
            Log::Error(group->path + " is left out: there is another area \"" + group->zoneGroupName + "\"");
        for (auto& zone : group->zones) add(zone->name, zone);
    }
    // Comes after the story zones, so in a clash of names the story zone keeps its place.
    for (auto& zone : TowerZones) add(zone->name, zone);
    // These three may be unset, hence the test before the name is read.
    for (auto& zone : {TowerZoneEntrance, ArenaZone, tutorialZoneDefinition})
        if (zone) add(zone->name, zone);
}

Shared<ZoneDefinition> ZoneManager::GetZoneByName(const std::string& name) const {
    auto found = zoneDefinitionsMap.find(name);
    // An unknown name gives null, which a caller with a saved name has to expect.
    return found == zoneDefinitionsMap.end() ? nullptr : found->second;
}

bool ZoneManager::IsUnlocked(const ZoneDefinition& zone) {
    // A zone without an upgrade is open to everybody; otherwise the account must have bought the
    // upgrade with that id.
    return !zone.unlockUpgrade || Account().TownHallUpgrades.IsPurchased(zone.unlockUpgrade->upgradeID);
}
bool ZoneManager::IsZoneCompleted(const ZoneDefinition& zone) {
    auto& completed = Account().zonesCompleted;
    // Goes by the asset's name, so renaming a zone makes it count as not won for accounts that
    // hold the old name.
    return std::find(completed.begin(), completed.end(), zone.name) != completed.end();
}
// Adds one entry for each call, without looking for an earlier one; IsZoneCompleted gives the same
// answer either way.
void ZoneManager::CompleteZone(const ZoneDefinition& zone) { Account().zonesCompleted.push_back(zone.name); }
