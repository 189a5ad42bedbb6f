/*
 * Answers each requirement from the current town hall upgrades or from ZoneManager at the moment
 * of the call, so no result is kept that could go stale. ReadCustom and WriteCustom carry
 * requirements between JSON and shared pointers through their reflected type.
 */
#include "map/requirements.h"

#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/text/texts.h"
#include "map/zone_manager.h"

REFLECTION(Requirements, void)
REFLECTION_TYPE(BridgeBuiltRequirement, Requirements)
REFLECTION_TYPE(ShrineUpgradeRequirement, Requirements, NeedShirneUpgrade)
REFLECTION_TYPE(TownHallAirshipCraftRequirement, Requirements)
REFLECTION_TYPE(ZoneCompleteRequirement, Requirements, requiredZones)
REFLECTION_TYPE(ZoneRequirementTownUpgrade, Requirements, upgrade, descriptionKey)

static const TownHallUpgrades& TownHall() { return GameManager::Instance()->CurrentGameState()->TownHallUpgrades; }

bool BridgeBuiltRequirement::IsCompleted() const { return TownHall().isBridgeBuilt(); }
bool ShrineUpgradeRequirement::IsCompleted() const { return !NeedShirneUpgrade || TownHall().isShrineUpgraded(); }
bool TownHallAirshipCraftRequirement::IsCompleted() const { return TownHall().isAirshipRepaired(); }
bool ZoneRequirementTownUpgrade::IsCompleted() const { return TownHall().IsPurchased(upgrade->upgradeID); }

// With no zones listed all_of yields true, so such a requirement counts as met.
bool ZoneCompleteRequirement::IsCompleted() const {
    return std::all_of(requiredZones.begin(), requiredZones.end(),
                       [](auto& zone) { return ZoneManager::IsZoneCompleted(*zone); });
}
// Only the first zone names the key, however many are required: a zoneName of "Forest" gives
// "unlock_zone_forest".
std::string ZoneCompleteRequirement::DescriptionKey() const {
    auto key = "unlock_zone_" + (requiredZones.empty() ? "" : requiredZones[0]->zoneName);
    // std::tolower is undefined for negative values other than EOF, hence the unsigned char.
    std::transform(key.begin(), key.end(), key.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return key;
}

void ReadCustom(const Json& json, std::shared_ptr<const Requirements>& requirement, JsonForm form) {
    requirement.reset(static_cast<Requirements*>(reflection::CreateFrom(json, Requirements::Type(), form)));
}
void WriteCustom(const std::shared_ptr<const Requirements>& requirement, std::string& out, JsonForm form) {
    // The call needs an owner, which a shared const object can't give up, so a copy of its
    // concrete type is written. The requirement must not be null.
    WriteCustom(Owned<Requirements>(static_cast<Requirements*>(requirement->GetType().copy(requirement.get()))), out,
                form);
}
