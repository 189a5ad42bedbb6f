// Where the account keeps what was bought for a class in the armory.
#pragma once

#include "core/city_records.h"
#include "core/common_types.h"

struct ClassUpgrades {
    int ArmoryUpgrades::* weaponTier; // chooses what new heroes start with
    int ArmoryUpgrades::* extraHP;
    int ArmoryUpgrades::* extraEnergies;
    int ArmoryUpgrades::* skillLevel;

    static const ClassUpgrades* Of(PlayerClass playerClass); // none for the tutorial's
};
