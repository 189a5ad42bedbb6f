// What a won battle has brought, for the dialog that shows it.
#pragma once

#include <memory>

#include "engine/definition.h"

class ItemScriptable;

struct VictoryPopupData {
    Shared<ItemScriptable> rewardItem; // or none
    float prevGold = 0, earnedGold = 0, extraEarnedGold = 0;
    int prevLevel = 0, earnedExp = 0, currentExp = 0, totalExpToLevelUp = 0;
};
