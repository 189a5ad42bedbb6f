#include "city/town_hall_upgrade_scriptable.h"

#include "app/scene_transition_manager.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "map/zone_definition.h"

REFLECTION_TYPE(TownHallUpgradeScriptable, Definition, Title, Description, Icon, Chip, resourceCost, goldCost,
                purchasePriority, upgradeID)
REFLECTION_TYPE(TownHallShrineUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallArmoryUnlockUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallTavernUnlockUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallStylistUnlockUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallPerksUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallRefineryUnlockUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallTamerPostScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallArenaBuildScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallZoneUnlockScriptable, TownHallUpgradeScriptable, ZoneGroupDefinition, zoneToUnlock,
                requirements, isTower)
REFLECTION_TYPE(TownHallBridgeBuildScriptable, TownHallZoneUnlockScriptable)
REFLECTION_TYPE(TownHallAirshipCraftScriptable, TownHallZoneUnlockScriptable)
REFLECTION_TYPE(TownHallTowerUpgradeScriptable, TownHallZoneUnlockScriptable, difficultyLevel)

static GameState& Account() { return *GameManager::Instance()->CurrentGameState(); }
static TownHallUpgrades& TownHall() { return Account().TownHallUpgrades; }

TownHallUpgrades& TownHallUpgradeScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    record.PurchasedUpgrades.push_back(upgradeID);
    return record;
}

bool TownHallUpgradeScriptable::IsUnlocked() const { return TownHall().IsPurchased(upgradeID); }

bool TownHallUpgradeScriptable::CanBePurchased() const { return Purse::OfAccount().CanPay(Cost()); }

TownHallUpgrades& TownHallStylistUnlockUpgradeScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    TownHall().isStylistUnlocked = true;
    return TownHallUpgradeScriptable::ApplyUpgrade(record);
}

bool TownHallPerksUpgradeScriptable::CanBeShown() const { return TownHall().isShrineUpgraded(); }
bool TownHallRefineryUnlockUpgradeScriptable::CanBeShown() const { return TownHall().isShrineUpgraded(); }
bool TownHallTamerPostScriptable::CanBeShown() const { return TownHall().isShrineUpgraded(); }
TownHallUpgrades& TownHallArenaBuildScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    GameManager::Instance()->features.arenaBuilt.Raise();
    return TownHallUpgradeScriptable::ApplyUpgrade(record);
}
bool TownHallArenaBuildScriptable::CanBeShown() const {
    return TownHall().isShrineUpgraded() && !TownHall().isArenaUpgraded();
}

TownHallUpgrades& TownHallZoneUnlockScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    TownHallUpgradeScriptable::ApplyUpgrade(record);
    if (auto& scenes = GameManager::Instance()->sceneTrantitionManager)
        scenes->ChangeScene(Scene::OverworldTownHallUpgrade);
    return record;
}
bool TownHallZoneUnlockScriptable::CanBeShown() const {
    return std::all_of(requirements.begin(), requirements.end(),
                       [](auto& requirement) { return requirement->IsCompleted(); });
}

bool TownHallBridgeBuildScriptable::CanBeShown() const {
    return TownHallZoneUnlockScriptable::CanBeShown() && TownHall().isShrineUpgraded();
}
bool TownHallAirshipCraftScriptable::CanBeShown() const {
    return TownHallZoneUnlockScriptable::CanBeShown() && TownHall().isBridgeBuilt() && !TownHall().isAirshipRepaired();
}

TownHallUpgrades& TownHallTowerUpgradeScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    TownHall().maxTowerDifficultyLevelUnlocked = difficultyLevel;
    return TownHallZoneUnlockScriptable::ApplyUpgrade(record);
}
bool TownHallTowerUpgradeScriptable::CanBeShown() const {
    auto& heroes = Account().HallOfFameSlimes;
    bool hasWonTheOneBefore = std::any_of(heroes.begin(), heroes.end(),
                                          [&](auto& hero) { return hero.TowerDifficultyLevel >= difficultyLevel - 1; });
    return TownHall().isEndlessTowerUnlocked && hasWonTheOneBefore &&
           TownHall().maxTowerDifficultyLevelUnlocked < difficultyLevel;
}
