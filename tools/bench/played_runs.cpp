/*
 * Prepares the current account and the title scene for benchmarks that play whole runs, and turns
 * counts of battles and turns into minutes. The game must be running before the account or the
 * scene is touched. Purchases are replaced and not added to, so one game can go through many zones
 * in a row.
 */
#include "played_runs.h"

#include <cstdlib>
#include <filesystem>

#include "app/popup_manager.h"
#include "city/armory_item_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "engine/scenes.h"
#include "tutorials/tutorial_manager.h"
#include "zones/zone_definition.h"

void BuyAllBefore(const std::string& zone) {
    auto& account = *Game().CurrentGameState();
    // The assignment answers the member itself, so this empties the account's purchases and keeps
    // a reference to fill them again.
    auto& townHall = account.TownHallUpgrades = {};
    auto& armory = account.ArmoryUpgrades = {};
    auto upgrades = Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades");
    int price = 0;
    for (auto& upgrade : upgrades)
        if (auto* way = dynamic_cast<const TownHallZoneUnlockScriptable*>(upgrade.get()))
            if (way->zoneToUnlock && way->zoneToUnlock->name == zone) price = way->goldCost;

    // Strictly less: if the way costs 500, something for 499 is bought and the way itself is not.
    for (auto& upgrade : upgrades)
        if (upgrade->goldCost < price) townHall.PurchasedUpgrades.push_back(upgrade->upgradeID);
    // Asks the purchases just made, so the town hall has to come first.
    if (!townHall.isArmoryUnlocked()) return;
    for (auto& upgrade : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
        if (upgrade->Cost < price) upgrade->ApplyUpgrade(armory);
}

// A turn with those of the enemies, a battle's beginning and end, and the way from one to the next.
float MinutesOf(int battles, int turns) { return (14 * float(turns) + 30 * float(battles)) / 60; }

// Text that is no number gives 0 and not the other value.
int FromEnvironment(const char* name, int otherwise) {
    auto* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

void ClearTheTitleAway() {
    TutorialManager::isOn = false;
    Game().CurrentGameState()->TutorialsCompleted = {1};
    // The object that holds the popup manager stays, even if that is inactive.
    for (auto& object : Scenes::Find(Scenes::Active().name)->ChildList())
        if (!object->GetInChildren<PopupManager>(true)) object->SetActive(false);
}
