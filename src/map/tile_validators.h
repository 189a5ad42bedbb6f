// Filters for the weighted lists that fill a map's tiles: which entries may be drawn, and which return when a list is
// empty.
#pragma once

#include "core/map_event_data.h"
#include "zones/weighted_tiles.h"

// No enemy leads twice before all have been seen.
class EncounterTileValidator : public IValidator<WeightedEncounterTile> {
public:
    bool IsAValidInstance(const WeightedEncounterTile& entry) override;
    bool CanBeRecycled(const WeightedEncounterTile&) override { return true; }
    void Reset() override { ForgetEnemies(); }

    static void ForgetEnemies(); // that this run has met
};

class CustomPopupsValidator : public IValidator<WeightedCustomTile> {
public:
    bool IsAValidInstance(const WeightedCustomTile&) override { return true; }
    bool CanBeRecycled(const WeightedCustomTile&) override { return true; }
    void Reset() override {}
};

// Events that follow others, that ask for something, that come only once.
class EventTileValidator : public IValidator<WeightedEventTile> {
public:
    bool IsAValidInstance(const WeightedEventTile& entry) override;
    bool CanBeRecycled(const WeightedEventTile& entry) override;
    void Reset() override {}

private:
    static bool HasRequirementsCompleted(const MapEventData& event);
    static bool HasMetaRequirementsCompleted(const MapEventData& event);
};
