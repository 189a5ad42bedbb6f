/*
 * Creates the content of tower nodes and loads it onto the floor's map. SetupTowerMapTileData
 * describes a node as a memento, and LoadMap later turns the mementos in the run's record into
 * tiles. Events are the exception: their memento holds just a floor index until LoadEvent draws
 * one and writes its name back into the record. Fill runs the whole sequence and saves afterwards.
 * Doors depend on the unlocked difficulty instead.
 */
#include "map/tower_map.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/account.h"
#include "core/current_run.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/log.h"
#include "events/map_event_asset.h"
#include "map/map_tile_view.h"
#include "map/map_utils.h"
#include "map/tile_validators.h"
#include "perks/modifiers/modifier.h"
#include "zones/tower_manager.h"
#include "zones/tower_map_definition.h"

REFLECTION(MapTileMementoLazyEvent, void, towerMapDefinitionIndex, eventID, saved)
REFLECTION_TYPE(TowerGeneratedMap, GeneratedMap)
REFLECTION_TYPE(TowerDoorMapTile, DoorMapTile, difficulty)

static std::vector<std::string> DrawEnemies(SeededRandom& random, WeightedList<WeightedEncounterTile>& list) {
    // Taken out of the caller's list, so the next node draws from what remains.
    auto leader = list.GetAndRemove(&random);
    std::vector<std::string> ids{leader->enemy->enemyID};
    // Allies are drawn from a clone, which leaves the leader's own definition as it was. The loop
    // ends early if they run out: with companionCount 3 and two allies, the group has three
    // enemies.
    auto allies = leader->enemy->alliesDefinition.Clone();
    for (int i = 0; i < leader->companionCount && allies.HasElements(); i++)
        ids.push_back(allies.GetAndRemove(&random)->enemy->enemyID);
    return ids;
}

// A single matching modifier is enough to swap the rest popup for the cursed one.
static bool CampfiresHurt() {
    for (auto& curse : Hero().MapModifiers())
        if (curse->modifierType == ModifierType::MAP_CAMPFIRE_DAMAGE) return true;
    return false;
}

MapTileMemento TowerGeneratedMap::SetupTowerMapTileData(SeededRandom& random, TowerZoneDefinition& zone,
                                                        const TowerMapDefinition& floor, TowerNodeType type,
                                                        int floorIndex) {
    // The seed is drawn before the type is looked at, so every node uses up one number first.
    // CUSTOM stays for chest, shop and campfire, whose data is a popup.
    MapTileMemento node{.id = contentTile, .seed = random.Next(), .type = MapTileType::CUSTOM};
    auto encounter = [&](const std::vector<std::string>& enemies) {
        node.type = MapTileType::ENCOUNTER;
        node.data = ToSaveText(enemies);
    };
    switch (type) {
    case TowerNodeType::Encounter: encounter(DrawEnemies(random, zone.allPossibleEnemies)); break;
    case TowerNodeType::EncounterElite: encounter(DrawEnemies(random, zone.allPossibleEliteEnemies)); break;
    case TowerNodeType::Boss:
        // A fixed final boss comes alone and uses no random number; otherwise the boss is drawn
        // with companions like any other group.
        encounter(zone.finalBoss ? std::vector{zone.finalBoss->enemyID} : DrawEnemies(random, zone.allPossibleBosses));
        break;
    case TowerNodeType::Chest: node.data = floor.chestPopUp; break;
    case TowerNodeType::Shop: node.data = floor.shopPopup; break;
    case TowerNodeType::Campfire: node.data = CampfiresHurt() ? floor.cursedRestPopup : floor.restPopup; break;
    case TowerNodeType::Event:
        node.type = MapTileType::EVENT;
        // Only the floor index is stored. Which event comes is settled in LoadEvent, when the
        // completed events are known.
        node.data = ToSaveText(MapTileMementoLazyEvent{.towerMapDefinitionIndex = floorIndex});
        break;
    case TowerNodeType::Entrance: node.type = MapTileType::NONE; break;
    }
    return node;
}

void TowerGeneratedMap::Fill() {
    Hero().hasKey = true;
    // Tiles that LoadMap skips keep this type, so a cleared tile stays empty when the floor is
    // loaded again.
    for (auto* tile : AllMapTiles()) tile->type = MapTileType::NONE;
    LoadMap();
    // Has to follow LoadMap, which may have written a newly drawn event into the record.
    Game().SavePlayerState();

    auto* tower = TowerManager::SelectedTowerState();
    auto seed = uint32_t(MapGenerationSeededSystem::Instance()->CachedRandom);
    // Floor and resets vary the seed: 100 on floor 3 after 1 reset gives 104. Unsigned arithmetic
    // lets a large sum wrap around instead of overflowing.
    if (tower) seed += uint32_t(tower->CurrentFloor) + uint32_t(tower->TotalResets);
    RandomGeneration = SeededRandom(int32_t(seed));
    for (auto* tile : AllMapTiles()) tile->SetSeed(RandomGeneration.Next());
}

void TowerGeneratedMap::LoadMap() {
    auto& cleared = Record().completedTile;
    // Taken by reference, because LoadEvent changes the memento in the record itself.
    for (auto& memento : Record().mapData.tilesData) {
        auto* tile = FindTile(memento.id);
        if (!tile || std::ranges::find(cleared, tile->Index()) != cleared.end()) continue;
        if (memento.type == MapTileType::EVENT) LoadEvent(memento, *tile);
        else MapUtils::Load(memento, *tile);
    }
}

// Once drawn an event stays, unless it has been played as often as it may.
void TowerGeneratedMap::LoadEvent(MapTileMemento& memento, MapTile& tile) {
    // Seeding the tile first makes the draw below depend on the stored seed and not on earlier
    // draws.
    tile.SetSeed(memento.seed);
    MapTileMementoLazyEvent event;
    FromSaveText(memento.data, event);
    auto events = TowerManager::Instance()->CurrentTowerZone().Clone()->allMapEvents;
    EventTileValidator validator;
    auto mayCome = [&](auto& entry) { return validator.IsAValidInstance(*entry); };
    // eventID holds the name of the event asset here, not the eventID in its eventData.
    auto isDrawn = [&](auto& entry) { return entry->mapEvent->name == event.eventID; };
    auto drawn = std::find_if(events.list.begin(), events.list.end(), isDrawn);
    // Draws anew in three cases: nothing was drawn yet, the saved name is no longer in the zone,
    // or the validator now refuses the event.
    if (!event.saved || drawn == events.list.end() || !mayCome(*drawn)) {
        auto allowed = events;
        std::erase_if(allowed.list, [&](auto& entry) { return !mayCome(entry); });
        if (!allowed.HasElements()) { // all have been played: they come again
            allowed = events;
            // The fallback drops the requirements and the play limit but still leaves out events
            // that aren't main events.
            std::erase_if(allowed.list, [](auto& entry) { return !entry->mapEvent->eventData.mainEvent; });
        }
        // The tile then gets no event and the memento stays undrawn, so a later load tries again.
        if (!allowed.HasElements()) return Log::Warning("the tower has no events");
        event.eventID = allowed.Get(&tile.SeedSubSystem().EventsSeededSystem.Random)->mapEvent->name;
        event.saved = true;
        memento.data = ToSaveText(event);
    }
    MapUtils::SetEvent(tile, event.eventID);
    // Sets the seed back after the draw, so the tile leaves here with the same seed whether its
    // event was drawn or loaded.
    tile.SetSeed(memento.seed);
}

// With level 2 unlocked, doors of difficulty 0, 1 and 2 open. No key is asked for.
bool TowerDoorMapTile::CanOpen() const { return TownHall().maxTowerDifficultyLevelUnlocked >= difficulty; }

void TowerDoorMapTile::Start() {
    if (!view) return;
    view->UpdateNodeState(CanOpen(), false);
    if (!connections.empty()) MapTileView::UpdatePathState(CanOpen(), *connections[0].pathRenderer);
    auto& zones = TowerManager::Instance()->allTowerZonesByDifficulty;
    // Closed doors get no sign, nor do difficulties beyond the list of zones, which would index
    // past its end.
    if (!CanOpen() || difficulty >= int(zones.size())) return;
    auto* icon = Object::Instantiate("Map/DoorSign", view->IconParent.Get());
    icon->GetInChildren<SpriteRenderer>()->sprite = zones[size_t(difficulty)]->zoneDifficultyIcon;
}
