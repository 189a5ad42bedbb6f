// What must have happened before the town hall offers an upgrade, or anybody an item. Data files name the kinds.
#pragma once

#include "engine/definition.h"

class Requirements : public Polymorphic {
public:
    REFLECTED(Requirements)

    virtual bool IsCompleted() const = 0;
    virtual std::string DescriptionKey() const = 0; // in the table Overworld: what is missing
};

class ShrineUpgradeRequirement : public Requirements {
public:
    REFLECTED_TYPE(ShrineUpgradeRequirement)
    bool NeedShirneUpgrade = false;

    bool IsCompleted() const override;
    std::string DescriptionKey() const override { return "unlock_village_upgrade_lock"; }
};

// Definitions share their requirements with their copies.
void ReadCustom(const Json& json, std::shared_ptr<const Requirements>& requirement, JsonForm form);
void WriteCustom(const std::shared_ptr<const Requirements>& requirement, std::string& out, JsonForm form);
