// What the player did in each panel of the city during one visit, for the analytics.
#pragma once

#include <string>
#include <vector>

class ShrineActivityTracker {
public:
    std::vector<std::string> ActivityLogTracker;
};

class TownHallActivityTracker {
public:
    std::vector<std::string> UpgradesMade; // names of their definitions, here and below
};

class ArmoryActivityTracker {
public:
    std::vector<std::string> AllUpgradesMade;
};
