// What the stops of one floor of the endless tower are, and whether a curse waits there.
#pragma once

#include "engine/definition.h"

enum class TowerNodeType { Encounter, Chest, Campfire, Event, Shop, EncounterElite, Boss, Entrance };
REFLECT_ENUM(TowerNodeType, Encounter, Chest, Campfire, Event, Shop, EncounterElite, Boss, Entrance)

// How often a kind of node comes where no floor asks for its own.
struct WeightedTowerNode {
    TowerNodeType towerNodeType = TowerNodeType::Encounter;
    float weight = 0;

    float Weight() const { return weight; }
    REFLECTED(WeightedTowerNode)
};

class TowerMapDefinition : public Definition {
public:
    REFLECTED_TYPE(TowerMapDefinition)

    std::string chestPopUp, restPopup, cursedRestPopup, shopPopup; // names of dialogs
    bool modifierFloor = false;
};
