/*
 * Holds the conditions that data files can set, each a small class that says whether it is met and
 * which text key tells what is missing. They keep no progress: the answer comes from the town
 * hall, the zones or an upgrade at each call. The two functions at the end read and write them
 * through a shared pointer to the base class, with the actual type taken from reflection.
 */
#include "city/requirements.h"

#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "engine/text/letter_case.h"
#include "engine/text/texts.h"
#include "map/zone_manager.h"

REFLECTION(Requirements, void)
REFLECTION_TYPE(ShrineUpgradeRequirement, Requirements, NeedShirneUpgrade)

bool ShrineUpgradeRequirement::IsCompleted() const { return !NeedShirneUpgrade || TownHall().isShrineUpgraded(); }

namespace {

// Makes a whole class from the name of one TownHall() method, for conditions that differ just in
// that and in their key.
#define REQUIRES_BUILDING(Requirement, isBuilt, key)                       \
    class Requirement : public Requirements {                              \
        REFLECT_TYPE(Requirement, Requirements)                            \
        bool IsCompleted() const override { return TownHall().isBuilt(); } \
        std::string DescriptionKey() const override { return key; }        \
    };

// Expands to a class whose IsCompleted returns TownHall().isBridgeBuilt().
REQUIRES_BUILDING(BridgeBuiltRequirement, isBridgeBuilt, "build_bridge_lock")
REQUIRES_BUILDING(TownHallAirshipCraftRequirement, isAirshipRepaired, "airship_lock")

class ZoneCompleteRequirement : public Requirements {
    REFLECT_TYPE(ZoneCompleteRequirement, Requirements, requiredZones)

    std::vector<Shared<ZoneDefinition>> requiredZones; // all of them

    bool IsCompleted() const override {
        // An empty list counts as completed.
        return std::ranges::all_of(requiredZones, [](auto& zone) { return ZoneManager::IsZoneCompleted(*zone); });
    }
    std::string DescriptionKey() const override {
        // Names the first zone alone, even if another one is missing. A zoneName of "Forest" gives
        // "unlock_zone_forest", so the text table needs a key in lower case for each such zone.
        return "unlock_zone_" + (requiredZones.empty() ? "" : LowerCase(requiredZones[0]->zoneName));
    }
};

class ZoneRequirementTownUpgrade : public Requirements {
    REFLECT_TYPE(ZoneRequirementTownUpgrade, Requirements, upgrade, descriptionKey)

    Shared<TownHallUpgradeScriptable> upgrade;
    // Comes from the data, since the text depends on the upgrade that is asked for.
    std::string descriptionKey;

    // The upgrade must be set in the data; it is used without a check.
    bool IsCompleted() const override { return upgrade->IsUnlocked(); }
    std::string DescriptionKey() const override { return descriptionKey; }
};

} // namespace

void ReadCustom(const Json& json, std::shared_ptr<const Requirements>& requirement, JsonForm form) {
    // The new object is handed over to the shared pointer, which deletes it later. It is const
    // from then on, as several definitions may hold it.
    requirement.reset(static_cast<Requirements*>(reflection::CreateFrom(json, Requirements::Type(), form)));
}
void WriteCustom(const std::shared_ptr<const Requirements>& requirement, std::string& out, JsonForm form) {
    // Writing goes through the overload for an owned object, so it gets a temporary copy of the
    // same actual type and the shared one stays untouched. The requirement must not be null.
    WriteCustom(Owned<Requirements>(static_cast<Requirements*>(requirement->GetType().copy(requirement.get()))), out,
                form);
}
