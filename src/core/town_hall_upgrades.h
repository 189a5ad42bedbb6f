// What the town hall has built.
#pragma once

#include "engine/reflect.h"

// The questions below are answered from the purchased ids, so a purchase needs no flag of its own
// beside it; the plain fields hold their own values.
struct TownHallUpgrades {
    std::vector<int> PurchasedUpgrades;
    bool isTownHallUpgraded = true;
    bool isEndlessTowerUnlocked = false;
    bool isStylistUnlocked = true;
    int maxTowerDifficultyLevelUnlocked = 0;

    // A linear search, for which an id listed twice counts as once: with {38620}
    // isTavernUnlocked() is true and isArmoryUnlocked() false.
    bool IsPurchased(int id) const {
        return std::find(PurchasedUpgrades.begin(), PurchasedUpgrades.end(), id) != PurchasedUpgrades.end();
    }
    bool isShrineUpgraded() const { return IsPurchased(38614); }
    bool isBridgeBuilt() const { return IsPurchased(284900); }
    bool isTavernUnlocked() const { return IsPurchased(38620); }
    bool isArmoryUnlocked() const { return IsPurchased(38618); }
    bool isRefineryUnlocked() const { return IsPurchased(454366); }
    bool isPetHouseUnlocked() const { return IsPurchased(32964); }
    bool isArenaUpgraded() const { return IsPurchased(34868); }
    bool isAirshipRepaired() const { return IsPurchased(198526); }
    bool isPerkUpgrade() const { return IsPurchased(4382724); }

    REFLECTED(TownHallUpgrades)
};
