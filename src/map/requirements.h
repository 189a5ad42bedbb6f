// What must have happened before the town hall offers an upgrade, or anybody an item.
#pragma once

#include "engine/definition.h"

class TownHallUpgradeScriptable;
class ZoneDefinition;

// Base of all conditions. Objects are held as shared pointers to const, so both methods are const
// and a subclass should keep nothing that changes while it is asked.
class Requirements : public Polymorphic {
public:
    REFLECTED(Requirements)

    virtual bool IsCompleted() const = 0;
    virtual std::string DescriptionKey() const = 0; // in the table Overworld: what is missing
};

class BridgeBuiltRequirement : public Requirements {
public:
    REFLECTED_TYPE(BridgeBuiltRequirement)
    bool IsCompleted() const override;
    std::string DescriptionKey() const override { return "build_bridge_lock"; }
};

// Asks for the shrine only if NeedShirneUpgrade is set; with the default false it is met from the
// start.
class ShrineUpgradeRequirement : public Requirements {
public:
    REFLECTED_TYPE(ShrineUpgradeRequirement)
    bool NeedShirneUpgrade = false;

    bool IsCompleted() const override;
    std::string DescriptionKey() const override { return "unlock_village_upgrade_lock"; }
};

class TownHallAirshipCraftRequirement : public Requirements {
public:
    REFLECTED_TYPE(TownHallAirshipCraftRequirement)
    bool IsCompleted() const override;
    std::string DescriptionKey() const override { return "airship_lock"; }
};

// Met when every listed zone is complete, while the text it shows names just the first one, so the
// order of the list matters to the player.
class ZoneCompleteRequirement : public Requirements {
public:
    REFLECTED_TYPE(ZoneCompleteRequirement)
    std::vector<Shared<ZoneDefinition>> requiredZones; // all of them

    bool IsCompleted() const override;
    std::string DescriptionKey() const override;
};

// Ties the condition to one purchase, looked up by the upgradeID of upgrade, which therefore has
// to be set before IsCompleted is called.
class ZoneRequirementTownUpgrade : public Requirements {
public:
    REFLECTED_TYPE(ZoneRequirementTownUpgrade)
    Shared<TownHallUpgradeScriptable> upgrade;
    // Comes from the data, since a fixed key could not fit every upgrade.
    std::string descriptionKey;

    bool IsCompleted() const override;
    std::string DescriptionKey() const override { return descriptionKey; }
};

// Definitions share their requirements with their copies.
void ReadCustom(const Json& json, std::shared_ptr<const Requirements>& requirement, JsonForm form);
void WriteCustom(const std::shared_ptr<const Requirements>& requirement, std::string& out, JsonForm form);
