// A map event to be tried out on the spot.
#pragma once

#include "engine/definition.h"

class MapEventAsset;

class TestEventAsset : public Definition {
public:
    REFLECTED_TYPE(TestEventAsset)

    Shared<MapEventAsset> eventToTest;

    void TryEvent() const; // nothing happens but on the run map
};
