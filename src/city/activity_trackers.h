// What the player did in each panel of the city during one visit, for the analytics.
#pragma once

#include "core/resources_data.h"

class ShrineActivityTracker {
public:
    REFLECTED(ShrineActivityTracker)

    std::vector<std::string> ActivityLogTracker;
};

class TownHallActivityTracker {
public:
    REFLECTED(TownHallActivityTracker)

    std::vector<std::string> UpgradesMade; // names of their definitions, here and below
};

class ArmoryActivityTracker {
public:
    REFLECTED(ArmoryActivityTracker)

    std::vector<std::string> AllUpgradesMade;
};

struct RefineryTradeActivityTracker {
    REFLECTED(RefineryTradeActivityTracker)

    std::vector<ResourceAmountData> ResourcesMap; // by the names of their types; negative where it was taken
    float GoldMovement = 0;
};
class RefineryActivityTracker {
public:
    REFLECTED(RefineryActivityTracker)

    std::vector<RefineryTradeActivityTracker> TradeActivities;
};

class TavernActivityTracker {
public:
    REFLECTED(TavernActivityTracker)

    std::vector<std::string> ClaimedQuests; // their QuestIDs
};

class StoreActivityTracker {
public:
    REFLECTED(StoreActivityTracker)

    std::vector<std::string> ActivityLog;
};

class TowerActivityTracker {
public:
    REFLECTED(TowerActivityTracker)

    std::vector<std::string> ActivityLog;
};

class ArenaActivityTracker {
public:
    REFLECTED(ArenaActivityTracker)

    std::vector<std::string> ActivityLog;
};
