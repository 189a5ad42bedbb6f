/*
 * Decides for each kind of unlocking step whether it is done and how its line reads. The simple
 * kinds ask the town hall or the account for a single flag and keep the plain description. The
 * others refer to an upgrade, zones or a pet, and put the titles of the upgrade or zones into the
 * text.
 */
#include "city/steps_to_unlock.h"

#include "city/pet_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "map/zone_manager.h"

REFLECTION_TYPE(StepsToUnlock, Definition, description)

namespace {

// The last argument is the answer given by IsCompleted. A kind that left it out would count as
// done, because the base class returns true.
ANSWERS(StepAirshipUnlock, StepsToUnlock, IsCompleted, TownHall().isAirshipRepaired())
ANSWERS(StepBridgeUnlock, StepsToUnlock, IsCompleted, TownHall().isBridgeBuilt())
ANSWERS(StepVillageUnlock, StepsToUnlock, IsCompleted, TownHall().isShrineUpgraded())
ANSWERS(StepTavernUnlockClass, StepsToUnlock, IsCompleted, TownHall().isTavernUnlocked())
ANSWERS(StepPetHouseUnlockPet, StepsToUnlock, IsCompleted, TownHall().isPetHouseUnlocked())
ANSWERS(StepSorcererUnlockClass, StepsToUnlock, IsCompleted, Account().sorcererUnlocked)

class StepPurchaseTownhallUpgrade : public StepsToUnlock {
    REFLECT_TYPE(StepPurchaseTownhallUpgrade, StepsToUnlock, TownHallUpgrade)

    Shared<TownHallUpgradeScriptable> TownHallUpgrade;

    std::string Description() const override { return description.With({TownHallUpgrade->Title}).Text(); }
    bool IsCompleted() const override { return TownHallUpgrade->IsUnlocked(); }
};

class StepZoneUnlockClass : public StepsToUnlock {
    REFLECT_TYPE(StepZoneUnlockClass, StepsToUnlock, zone)

    Shared<ZoneDefinition> zone; // to be won

    std::string Description() const override { return description.With({zone->zoneTitle}).Text(); }
    bool IsCompleted() const override { return ZoneManager::IsZoneCompleted(*zone); }
};

class FindPetInZoneUnlockPet : public StepsToUnlock {
    REFLECT_TYPE(FindPetInZoneUnlockPet, StepsToUnlock, zones, petToUnlock)

    std::vector<Shared<ZoneDefinition>> zones;
    Shared<PetScriptable> petToUnlock;

    std::string Description() const override {
        std::string titles;
        // The separator goes before every title but the first: zones A and B give "A / B", a
        // single zone just "A".
        for (auto& zone : zones) titles += (titles.empty() ? "" : " / ") + zone->zoneTitle.Text();
        return description.With({titles}).Text();
    }
    bool IsCompleted() const override {
        // The zones serve the text only. The step is done as soon as the pet's id is among the
        // unlocked ones, wherever it was found.
        return std::ranges::count(Account().PetsState.AllUnlockedPetsIDs, petToUnlock->id) > 0;
    }
};

} // namespace
