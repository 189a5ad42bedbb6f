// What the town hall sells: buildings, and the ways to new zones. The ids of those bought are saved;
// all of the game asks them what is open. Kinds that only data files name are in the .cpp.
#pragma once

#include "core/condition.h"
#include "core/purse.h"
#include "core/town_hall_upgrades.h"

class ZoneDefinition;
class ZoneGroupDefinition;

class TownHallUpgradeScriptable : public Definition {
public:
    REFLECTED_TYPE(TownHallUpgradeScriptable)

    LocalizedText Title, Description;
    SpriteRef Icon;
    SpriteRef Chip; // on the icon's corner, where several share one: the time of day
    std::vector<ResourceRequirement> resourceCost;
    int goldCost = 0;
    int purchasePriority = 0;
    int upgradeID = -1; // saved; never to be changed

    virtual TownHallUpgrades& ApplyUpgrade(TownHallUpgrades& record) const; // whoever sells it is paid and saves
    bool IsUnlocked() const;
    virtual bool CanBeShown() const { return true; }
    virtual LocalizedText WhyNot() const; // what must come first
    Price Cost() const { return {float(goldCost), resourceCost}; }
    bool CanBePurchased() const;
};

class TownHallShrineUpgradeScriptable : public TownHallUpgradeScriptable {
public:
    REFLECTED_TYPE(TownHallShrineUpgradeScriptable)
};

// Opens a zone and goes to watch that happen.
class TownHallZoneUnlockScriptable : public TownHallUpgradeScriptable {
public:
    REFLECTED_TYPE(TownHallZoneUnlockScriptable)

    Shared<::ZoneGroupDefinition> ZoneGroupDefinition;
    Shared<ZoneDefinition> zoneToUnlock;
    Condition::List requirements;
    bool isTower = false;

    TownHallUpgrades& ApplyUpgrade(TownHallUpgrades& record) const override;
    bool CanBeShown() const override;
    LocalizedText WhyNot() const override;
};
