/*
 * Decides from the run's record which enemies and events may be drawn. Encounters are checked
 * against the enemies seen so far, events against their requirements, the events already completed
 * and, for recycling, the tiles of the current map.
 */
#include "map/tile_validators.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/current_run.h"
#include "events/map_event_asset.h"
#include "map/generated_map.h"
#include "map/map.h"
#include "zones/tower_manager.h"

bool EncounterTileValidator::IsAValidInstance(const WeightedEncounterTile& entry) {
    auto& seen = Record().enemiesSeen;
    return std::find(seen.begin(), seen.end(), entry.enemy->enemyID) == seen.end();
}
void EncounterTileValidator::ForgetEnemies() {
    Record().enemiesFighted.clear();
    Record().enemiesSeen.clear();
}

// One earlier play that went another way is enough to fail.
bool EventTileValidator::HasRequirementsCompleted(const MapEventData& event) {
    auto isMet = [](const MapEventRequirement& requirement) {
        // Stays false if the event was never played, so a missing play fails the requirement just
        // as a different decision does.
        bool played = false;
        for (auto& done : Record().CompletedEvents) {
            if (done.eventName != requirement.eventName) continue;
            if (done.decisionMade != requirement.decision) return false;
            played = true;
        }
        return played;
    };
    auto& requirements = event.eventsRequirements;
    // An event without requirements passes, as all_of is true for an empty list.
    return std::all_of(requirements.begin(), requirements.end(), isMet);
}

bool EventTileValidator::HasMetaRequirementsCompleted(const MapEventData& event) {
    return Condition::AreMet(event.metaEventRequirements);
}

bool EventTileValidator::IsAValidInstance(const WeightedEventTile& entry) {
    auto& event = entry.mapEvent->eventData;
    if (!HasRequirementsCompleted(event) || !HasMetaRequirementsCompleted(event) || !event.mainEvent) return false;
    if (event.canBeRepeatead) return true;
    // Each reset of the tower allows one more play: after 2 resets the limit is 3, so the event is
    // valid while it has been completed fewer than 3 times.
    int allowed = 1 + TowerManager::Resets();
    auto& done = Record().CompletedEvents;
    return std::count_if(done.begin(), done.end(), [&](auto& each) { return each.eventName == event.eventName; }) <
           allowed;
}

// Keeps an event from returning to the list while a tile of the current map still holds it. Past
// plays aren't counted here, and without a map there is nothing to clash with.
bool EventTileValidator::CanBeRecycled(const WeightedEventTile& entry) {
    auto& event = entry.mapEvent->eventData;
    auto* map = Map::Instance() ? Map::Instance()->currentMap.Get() : nullptr;
    if (event.canBeRepeatead || !map) return true;
    auto& tiles = map->AllMapTiles();
    return std::none_of(tiles.begin(), tiles.end(), [&](auto* tile) {
        return tile->currentEvent && tile->currentEvent->eventData.eventID == event.eventID;
    });
}
