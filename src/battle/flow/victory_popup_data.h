// What a won battle has brought, for the dialog that shows it.
#pragma once

#include <memory>

class ItemScriptable;

struct VictoryPopupData {
    std::shared_ptr<const ItemScriptable> rewardItem; // or none
    float prevGold = 0, earnedGold = 0, extraEarnedGold = 0;
    int prevLevel = 0, earnedExp = 0, currentExp = 0, totalExpToLevelUp = 0;
};
