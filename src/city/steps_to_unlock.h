// Lines of the guides that tell how to unlock a class, a pet or an area. Nothing is kept: each looks at
// the account whenever a guide is shown.
#pragma once

#include "engine/definition.h"
#include "engine/text/texts.h"

class PetScriptable;
class TownHallUpgradeScriptable;
class ZoneDefinition;

class StepsToUnlock : public Definition {
public:
    REFLECTED_TYPE(StepsToUnlock)

    LocalizedText description;

    virtual std::string Description() const { return description.Text(); }
    virtual bool IsCompleted() const { return true; }
};

class StepAirshipUnlock : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepAirshipUnlock)
    bool IsCompleted() const override;
};
class StepBridgeUnlock : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepBridgeUnlock)
    bool IsCompleted() const override;
};
class StepVillageUnlock : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepVillageUnlock)
    bool IsCompleted() const override;
};
class StepTavernUnlockClass : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepTavernUnlockClass)
    bool IsCompleted() const override;
};
class StepPetHouseUnlockPet : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepPetHouseUnlockPet)
    bool IsCompleted() const override;
};
class StepSorcererUnlockClass : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepSorcererUnlockClass)
    bool IsCompleted() const override;
};

class StepPurchaseTownhallUpgrade : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepPurchaseTownhallUpgrade)
    Shared<TownHallUpgradeScriptable> TownHallUpgrade;

    std::string Description() const override;
    bool IsCompleted() const override;
};

class StepZoneUnlockClass : public StepsToUnlock {
public:
    REFLECTED_TYPE(StepZoneUnlockClass)
    Shared<ZoneDefinition> zone; // to be won

    std::string Description() const override;
    bool IsCompleted() const override;
};

class FindPetInZoneUnlockPet : public StepsToUnlock {
public:
    REFLECTED_TYPE(FindPetInZoneUnlockPet)
    std::vector<Shared<ZoneDefinition>> zones;
    Shared<PetScriptable> petToUnlock;

    std::string Description() const override;
    bool IsCompleted() const override;
};
