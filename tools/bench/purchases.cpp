/*
 * Resets what the current account has bought and fills it with everything cheaper than the way to
 * a zone. The price is looked up first, then the town hall is filled, and the armory follows if
 * those purchases unlock it.
 */
#include "purchases.h"

#include "city/armory_item_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "map/zone_definition.h"

void Purchases::MadeBefore(const std::string& zone) {
    auto& account = *GameManager::Instance()->CurrentGameState();
    auto& townHall = account.TownHallUpgrades = {};
    auto& armory = account.ArmoryUpgrades = {};
    auto upgrades = Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades");
    // Stays 0 for a zone that no upgrade unlocks, and then nothing with a price of 0 or more is
    // bought.
    int price = 0;
    for (auto& upgrade : upgrades)
        if (auto* way = dynamic_cast<const TownHallZoneUnlockScriptable*>(upgrade.get()))
            if (way->zoneToUnlock && way->zoneToUnlock->name == zone) price = way->goldCost;

    for (auto& upgrade : upgrades)
        if (upgrade->goldCost < price) townHall.PurchasedUpgrades.push_back(upgrade->upgradeID);
    if (!townHall.isArmoryUnlocked()) return;
    for (auto& upgrade : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
        if (upgrade->Cost < price) upgrade->ApplyUpgrade(armory);
}
