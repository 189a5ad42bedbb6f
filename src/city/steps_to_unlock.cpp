#include "city/steps_to_unlock.h"

#include "city/pet_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "map/zone_manager.h"

REFLECTION_TYPE(StepsToUnlock, Definition, description)

namespace {

const GameState& Account() { return *GameManager::Instance()->CurrentGameState(); }

#define STEP_THAT_ASKS(Step, condition)                                   \
    class Step : public StepsToUnlock {                                   \
        REFLECT_TYPE(Step, StepsToUnlock)                                 \
        bool IsCompleted() const override { return Account().condition; } \
    };

STEP_THAT_ASKS(StepAirshipUnlock, TownHallUpgrades.isAirshipRepaired())
STEP_THAT_ASKS(StepBridgeUnlock, TownHallUpgrades.isBridgeBuilt())
STEP_THAT_ASKS(StepVillageUnlock, TownHallUpgrades.isShrineUpgraded())
STEP_THAT_ASKS(StepTavernUnlockClass, TownHallUpgrades.isTavernUnlocked())
STEP_THAT_ASKS(StepPetHouseUnlockPet, TownHallUpgrades.isPetHouseUnlocked())
STEP_THAT_ASKS(StepSorcererUnlockClass, sorcererUnlocked)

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
        for (auto& zone : zones) titles += (titles.empty() ? "" : " / ") + zone->zoneTitle.Text();
        return description.With({titles}).Text();
    }
    bool IsCompleted() const override {
        return std::ranges::count(Account().PetsState.AllUnlockedPetsIDs, petToUnlock->id) > 0;
    }
};

} // namespace
