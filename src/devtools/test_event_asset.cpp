/*
 * Opens the chosen event at once, if there is a map and an event is set.
 */
#include "devtools/test_event_asset.h"

#include "events/event_run.h"
#include "events/map_event_asset.h"
#include "map/map.h"

REFLECTION_TYPE(TestEventAsset, Definition, eventToTest)

void TestEventAsset::TryEvent() const {
    if (Map::Instance() && eventToTest) EventRun::OpenEvent(*eventToTest);
}
