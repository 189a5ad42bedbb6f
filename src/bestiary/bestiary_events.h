// What the pages of the bestiary ask of each other, over the city's bus.
#pragma once

#include "city/city_bus.h"
#include "engine/definition.h"

class ClassScriptable;
class ItemScriptable;
class ZoneDefinition;

struct OnBestiaryOpenMainTabRequestEvent : GameEvent {};
struct OnBestiaryOpenNPCExtraInfoRequestEvent : GameEvent {
    std::string NPCID, ZoneGroupName;
    Shared<::ZoneDefinition> ZoneDefinition; // as strong as it is there
};
struct OnBestiaryReturnNPCExtraInfoRequestEvent : GameEvent {};
struct OnBestiaryOpenItemExtraInfoRequestEvent : GameEvent {
    Shared<::ItemScriptable> ItemScriptable;
};
struct OnBestiaryReturnItemExtraInfoRequestEvent : GameEvent {};
struct OnBestiaryOpenedAnyClassTabEvent : GameEvent {
    Shared<::ClassScriptable> ClassScriptable;
};

// What the player looked at during one visit, for the analytics.
class BestiaryActivityTracker {
public:
    REFLECTED(BestiaryActivityTracker)

    std::vector<std::string> ActivityLog;
};
