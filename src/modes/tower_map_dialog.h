// "TowerMapPopup", the map of a climb, as the rules see it.
#pragma once

#include <vector>

class ITowerMapDialog {
public:
    virtual ~ITowerMapDialog() = default;
    virtual int GenerateNewMap() = 0; // answers its seed
    virtual void Load(int seed, int currentFloor, const std::vector<int>& visitedNodes) = 0;
};
