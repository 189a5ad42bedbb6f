#include "city/steps_to_unlock.h"

#include "city/pet_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "map/zone_manager.h"

REFLECTION_TYPE(StepsToUnlock, Definition, description)
REFLECTION_TYPE(StepAirshipUnlock, StepsToUnlock)
REFLECTION_TYPE(StepBridgeUnlock, StepsToUnlock)
REFLECTION_TYPE(StepVillageUnlock, StepsToUnlock)
REFLECTION_TYPE(StepTavernUnlockClass, StepsToUnlock)
REFLECTION_TYPE(StepPetHouseUnlockPet, StepsToUnlock)
REFLECTION_TYPE(StepSorcererUnlockClass, StepsToUnlock)
REFLECTION_TYPE(StepPurchaseTownhallUpgrade, StepsToUnlock, TownHallUpgrade)
REFLECTION_TYPE(StepZoneUnlockClass, StepsToUnlock, zone)
REFLECTION_TYPE(FindPetInZoneUnlockPet, StepsToUnlock, zones, petToUnlock)

static const GameState& Account() { return *GameManager::Instance()->CurrentGameState(); }
static const TownHallUpgrades& TownHall() { return Account().TownHallUpgrades; }

bool StepAirshipUnlock::IsCompleted() const { return TownHall().isAirshipRepaired(); }
bool StepBridgeUnlock::IsCompleted() const { return TownHall().isBridgeBuilt(); }
bool StepVillageUnlock::IsCompleted() const { return TownHall().isShrineUpgraded(); }
bool StepTavernUnlockClass::IsCompleted() const { return TownHall().isTavernUnlocked(); }
bool StepPetHouseUnlockPet::IsCompleted() const { return TownHall().isPetHouseUnlocked(); }
bool StepSorcererUnlockClass::IsCompleted() const { return Account().sorcererUnlocked; }

std::string StepPurchaseTownhallUpgrade::Description() const {
    return description.With({TownHallUpgrade->Title}).Text();
}
bool StepPurchaseTownhallUpgrade::IsCompleted() const { return TownHallUpgrade->IsUnlocked(); }

std::string StepZoneUnlockClass::Description() const { return description.With({zone->zoneTitle}).Text(); }
bool StepZoneUnlockClass::IsCompleted() const { return ZoneManager::IsZoneCompleted(*zone); }

std::string FindPetInZoneUnlockPet::Description() const {
    std::string titles;
    for (auto& zone : zones) titles += (titles.empty() ? "" : " / ") + zone->zoneTitle.Text();
    return description.With({titles}).Text();
}
bool FindPetInZoneUnlockPet::IsCompleted() const {
    auto& unlocked = Account().PetsState.AllUnlockedPetsIDs;
    return std::find(unlocked.begin(), unlocked.end(), petToUnlock->id) != unlocked.end();
}
