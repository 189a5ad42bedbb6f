// The map of a climb as its seed makes it: floors from the entrance up to the boss, what waits at their nodes, and
// which ways lead on. The same seed gives the same map everywhere, so a climb saves only the seed and its choices.
#pragma once

#include "core/map_records.h"
#include "map/tower_map.h"

struct TowerMapPlan {
    struct Node {
        TowerNodeType NodeType = TowerNodeType::Encounter;
        MapTileMemento NodeData;
        std::vector<int> nextNodes; // on the floor above; where two paths take the same step it stands twice
        bool hidden = false;        // no path leads over it
    };
    using Floor = std::vector<Node>;
    using Definitions = std::vector<Shared<TowerMapDefinition>>; // one for each floor

    TowerMapPlan() = default;
    explicit TowerMapPlan(int seed); // in the tower that is being climbed

    std::vector<Floor> floors; // the entrance first
};
