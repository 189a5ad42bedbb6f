/*
 * Fills the tiles of a run's map, either by chance for a new run or from what the run's record
 * holds. SetUpMapTile works on a clone of the level and places encounters, events, custom popups
 * and resources in turn, later kinds taking from the tiles still free. The map's stream picks the
 * tiles, while a tile's own streams pick what stands on it. Remember then adds a memento to the
 * record, and LoadMapTiles finds it again by the tile's name.
 */
#include "map/map_utils.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/resource_definition.h"
#include "engine/json.h"
#include "engine/log.h"
#include "events/map_event_asset.h"
#include "map/generated_map.h"
#include "map/tile_validators.h"

// What was drawn for it may not show in what happens there: a tile that is loaded begins its streams anew.
static void Remember(MapTile& tile) {
    tile.SetSeed(tile.Seed());
    Record().mapData.tilesData.push_back(MapUtils::Memento(tile));
}

// ---- saved tiles

MapTileMemento MapUtils::Memento(const MapTile& tile) {
    // The object's name is the key LoadMapTiles searches by, so the tiles of a map need distinct
    // names that don't change.
    MapTileMemento memento{.id = tile.GetObject().name, .seed = tile.Seed(), .type = tile.type};
    // What data means depends on the type, and Load reads it by the same cases, so a new type with
    // data needs a branch in both.
    if (tile.type == MapTileType::ENCOUNTER) memento.data = SavedEnemies(tile.currentEnemy);
    else if (tile.type == MapTileType::EVENT) memento.data = tile.currentEvent->name;
    else if (tile.type == MapTileType::CUSTOM) memento.data = tile.popupName;
    else if (tile.type == MapTileType::RESOURCE) memento.data = ToSaveText(*tile.resourceData);
    return memento;
}

void MapUtils::SetEvent(MapTile& tile, const std::string& eventName) {
    tile.currentEvent = AssetDataManager::Instance()->GetMapEvent(eventName);
    tile.type = tile.currentEvent ? MapTileType::EVENT : MapTileType::NONE;
    if (tile.currentEvent) tile.popupName = tile.currentEvent->EventPopupTemplate;
}

std::string MapUtils::SavedEnemies(const Enemies& enemies) {
    std::vector<std::string> ids;
    for (auto& enemy : enemies) ids.push_back(enemy->enemyID);
    return ToSaveText(ids);
}

MapUtils::Enemies MapUtils::ReadEnemies(const std::string& saved) {
    std::vector<std::string> ids;
    auto list = Json::parse(saved, nullptr, false);
    // Text that isn't a JSON array leaves ids empty. The encounter then comes back without
    // enemies, which Load treats as unknown.
    if (list.is_array()) ReadValue(list, ids, JsonForm::Save);
    Enemies enemies;
    for (auto& id : ids)
        if (auto enemy = AssetDataManager::Instance()->GetEnemy(id)) enemies.push_back(enemy);
    return enemies;
}

// What the game no longer knows isn't there any more: the run goes on without it.
void MapUtils::Load(const MapTileMemento& memento, MapTile& tile) {
    tile.type = memento.type;
    tile.SetSeed(memento.seed);
    bool known = true;
    if (memento.type == MapTileType::ENCOUNTER) {
        tile.currentEnemy = ReadEnemies(memento.data);
        // One known enemy is enough: of two saved ids with one unknown, the encounter goes on with
        // the other.
        known = !tile.currentEnemy.empty();
    } else if (memento.type == MapTileType::EVENT) {
        SetEvent(tile, memento.data);
        known = tile.currentEvent != nullptr;
    } else if (memento.type == MapTileType::CUSTOM) tile.popupName = memento.data;
    else if (memento.type == MapTileType::RESOURCE) {
        FromSaveText(memento.data, tile.resourceData.emplace());
        known = !tile.resourceData->resourceType.empty();
    }
    if (known) return;
    tile.type = MapTileType::NONE;
    Log::Error("tile " + memento.id + " of the saved map holds something unknown: " + memento.data);
}

void MapUtils::LoadMapTiles(GeneratedMap& map) {
    std::map<std::string, const MapTileMemento*> byId;
    for (auto& memento : Record().mapData.tilesData) byId[memento.id] = &memento; // of two the later one
    for (auto* tile : map.AllMapTiles())
        if (auto found = byId.find(tile->GetObject().name); found != byId.end()) Load(*found->second, *tile);
}

// ---- a new map

std::vector<MapTile*> MapUtils::GetAvailableTiles(const GeneratedMap& map, const std::vector<MapTile*>& excluded) {
    std::vector<MapTile*> free;
    auto has = [](auto& list, const MapTile* tile) { return std::find(list.begin(), list.end(), tile) != list.end(); };
    for (auto* tile : map.AllMapTiles())
        if (tile != map.keyMapTile && !has(map.doorMapTiles, tile) && !has(excluded, tile) &&
            tile->type == MapTileType::NONE && !tile->startingTile)
            free.push_back(tile);
    return free;
}

// Next must leave out its upper bound, as that is one past the last index. On a full map nothing
// is drawn and the caller gets null.
static MapTile* PickFreeTile(GeneratedMap& map) {
    auto free = MapUtils::GetAvailableTiles(map);
    if (!free.empty()) return free[size_t(map.RandomGeneration.Next(0, int(free.size())))];
    Log::Warning(map.GetObject().name + " has no room for all that belongs on it");
    return nullptr;
}

void MapUtils::SetUpMapTile(const ZoneLevelDefinition& definition, GeneratedMap& map) {
    // Drawing takes entries out of the lists, so it happens on a clone. The definition itself
    // stays whole, and SetupEnemyAtTile needs it to fill an emptied list again.
    auto level = definition.Clone();
    level->encounterTiles.Validators.push_back(std::make_shared<EncounterTileValidator>());
    level->encounterTiles.RunFilter();
    level->customTiles.Validators.push_back(std::make_shared<CustomPopupsValidator>());
    level->eventsTiles.Validators.push_back(std::make_shared<EventTileValidator>());
    level->eventsTiles.RunFilter();

    // The order is part of the result: the calls share the map's stream, and guards need the tiles
    // next to door and key while those are still free. Another order would give another map for
    // the same seed.
    SetupEncounters(*level, definition, map);
    SetupEvents(*level, map);
    SetupCustomPopups(*level, map);
    SetupResourcesTiles(*level, map);
}

MapUtils::Guard MapUtils::SetupEnemyAtTile(ZoneLevelDefinition& level, const ZoneLevelDefinition& full, MapTile& tile) {
    auto& enemies = level.encounterTiles;
    if (!enemies.HasElements()) { // all have been met: everybody may come again
        EncounterTileValidator::ForgetEnemies();
        enemies.list = full.encounterTiles.Clone().list;
        enemies.usedList.clear();
    }
    auto leader = enemies.GetAndRemove(&tile.SeedSubSystem().EnemySeededSystem.Random)->enemy;
    tile.type = MapTileType::ENCOUNTER;
    tile.currentEnemy = {leader};
    Record().enemiesSeen.push_back(leader->enemyID);
    // The list may have filled again before he stood here.
    std::erase_if(enemies.list, [&](auto& entry) { return entry->enemy->enemyID == leader->enemyID; });
    return {&tile, leader};
}

void MapUtils::SetupEncounters(ZoneLevelDefinition& level, const ZoneLevelDefinition& full, GeneratedMap& map) {
    std::vector<Guard> guards;
    std::vector<MapTile*> guarded;
    auto guard = [&](const MapTile* exit) {
        // Without a door or key tile, or with one that leads nowhere, this guard is left out.
        // Otherwise he stands on its first neighbour.
        if (!exit || exit->connectedTiles.empty()) return;
        auto* tile = exit->connectedTiles[0];
        if (tile->type != MapTileType::NONE) return; // one guard may stand before both
        guards.push_back(SetupEnemyAtTile(level, full, *tile));
        guarded.push_back(tile);
    };
    guard(map.doorMapTiles.empty() ? nullptr : map.doorMapTiles[0]);
    guard(map.keyMapTile);

    auto free = GetAvailableTiles(map, guarded);
    int extra = level.extraEnemyCount;
    // With 3 free tiles and 5 extra enemies, 3 are placed. The clamp also keeps the loop below
    // from drawing out of an empty list.
    if (extra > 0 && extra >= int(free.size())) {
        Log::Warning("More enemies than available slots. Clamping extra enemy values for Zine Definition " +
                     level.name + ".");
        extra = int(free.size());
    }
    for (; extra > 0; extra--) {
        auto picked = free.begin() + map.RandomGeneration.Next(0, int(free.size()));
        guards.push_back(SetupEnemyAtTile(level, full, **picked));
        free.erase(picked);
    }
    // The guards go over as a copy, since AddCompanions erases from its list while the loop below
    // needs them all. Remembering waits until the companions are there, or a loaded fight would
    // have its leader alone.
    AddCompanions(level, guards, map);
    for (auto& each : guards) Remember(*each.mapTile);
}

std::vector<int> MapUtils::GetEnemyExtraGroups(const ZoneLevelDefinition& level) {
    // A negative count would turn into a huge size_t, hence the max. The single companions come
    // first, so when guards run short it is the groups of 2 that are dropped.
    std::vector<int> groups(size_t(std::max(0, level.doubleEnemies)), 1);
    groups.insert(groups.end(), size_t(std::max(0, level.tripleEnemies)), 2);
    return groups;
}

void MapUtils::AddCompanions(const ZoneLevelDefinition& level, std::vector<Guard> guards, GeneratedMap& map) {
    for (int companions : GetEnemyExtraGroups(level)) {
        if (guards.empty()) return;
        auto picked = guards.begin() + map.RandomGeneration.Next(0, int(guards.size()));
        // A copy, so that drawing doesn't use up the leader's own list of allies.
        auto allies = picked->leader->alliesDefinition.Clone();
        for (; companions > 0; companions--) {
            if (!allies.HasElements()) {
                Log::Warning("nobody joins " + picked->leader->name);
                break;
            }
            auto& stream = picked->mapTile->SeedSubSystem().EnemySeededSystem.Random;
            picked->mapTile->currentEnemy.push_back(allies.GetAndRemove(&stream)->enemy);
        }
        // An encounter gets one group at most, even if nobody joined: with 3 guards and the groups
        // {1, 1, 2, 2} the last group goes unused.
        guards.erase(picked);
    }
}

void MapUtils::SetupEvents(ZoneLevelDefinition& level, GeneratedMap& map) {
    auto& events = level.eventsTiles;
    std::vector<Shared<MapEventAsset>> placed;
    auto wasPlayed = [](const WeightedEventTile& entry) {
        auto& done = Record().CompletedEvents;
        return std::any_of(done.begin(), done.end(),
                           [&](auto& each) { return each.eventID == entry.mapEvent->eventData.eventID; });
    };
    for (int i = 0; i < level.eventCount; i++) {
        auto* tile = PickFreeTile(map); // also when no event follows: what comes after must not depend on it
        if (!tile) return;
        // Checked anew in each round, because a requirement may depend on the events placed so
        // far.
        std::erase_if(events.list, [&](auto& entry) {
            return !entry->mapEvent->Unlocked() || !entry->mapEvent->InMapRequirementCheck(placed);
        });
        for (auto& entry : events.list) {
            if (!wasPlayed(*entry)) continue;
            // The loss adds up over the rounds: a played event of weight 12 goes to 7, then 2,
            // then 1, as a result below zero becomes 1.
            entry->weight -= 5;
            if (entry->weight < 0) entry->weight = 1;
        }
        // The tile keeps its type NONE here, so a later round or another kind may still take it.
        if (!events.HasElements()) continue;
        auto drawn = events.GetAndRemove(&tile->SeedSubSystem().EventsSeededSystem.Random)->mapEvent;
        placed.push_back(drawn);
        tile->currentEvent = drawn->GetClone();
        tile->popupName = drawn->EventPopupTemplate;
        tile->type = MapTileType::EVENT;
        Remember(*tile);
        if (!drawn->eventData.canBeRepeatead) // the list may have filled again before it stood here
            std::erase_if(events.list,
                          [&](auto& entry) { return entry->mapEvent->eventData.eventID == drawn->eventData.eventID; });
    }
}

void MapUtils::SetupCustomPopups(ZoneLevelDefinition& level, GeneratedMap& map) {
    for (int i = 0; i < level.customPopupsCount && level.customTiles.HasElements(); i++) {
        auto* tile = PickFreeTile(map);
        if (!tile) return;
        auto& stream = tile->SeedSubSystem().EventsSeededSystem.Random;
        tile->popupName = level.customTiles.GetAndRemove(&stream)->customPopup;
        tile->type = MapTileType::CUSTOM;
        Remember(*tile);
    }
}

void MapUtils::SetupResourcesTiles(ZoneLevelDefinition& level, GeneratedMap& map) {
    for (int i = 0; i < level.resourcesTilesCount && level.resourceTiles.HasElements(); i++) {
        auto* tile = PickFreeTile(map);
        if (!tile) return;
        auto& stream = tile->SeedSubSystem().ResourcesSeededSystem.Random;
        auto& drawn = level.resourceTiles.GetAndRemove(&stream)->customPopup;
        // The amount is rolled from the same stream after the entry was drawn. It is the rolled
        // number that gets saved, so loading needs no second roll.
        tile->resourceData = {drawn.resourceDefinition->name, float(drawn.amountRange.CalculateAmount(stream))};
        tile->type = MapTileType::RESOURCE;
        Remember(*tile);
    }
}
