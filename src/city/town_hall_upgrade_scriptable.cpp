/*
 * Decides which upgrades the town hall may offer and records the ones that are bought. A purchase
 * goes through ApplyUpgrade, which appends the id to the record; the subclasses first set flags of
 * their own or afterwards lead to another scene. CanBeShown, WhyNot and CanBePurchased change
 * nothing and read the town hall, the conditions and the purse afresh when asked.
 */
#include "city/town_hall_upgrade_scriptable.h"

#include "app/scene_transition_manager.h"
#include "arena/arena_leaderboard_manager.h"
#include "city/answers.h"
#include "overworld/overworld_manager_townhall_upgrade.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(TownHallUpgradeScriptable, Definition, Title, Description, Icon, Chip, resourceCost, goldCost,
                purchasePriority, upgradeID)
REFLECTION_TYPE(TownHallShrineUpgradeScriptable, TownHallUpgradeScriptable)
REFLECTION_TYPE(TownHallZoneUnlockScriptable, TownHallUpgradeScriptable, ZoneGroupDefinition, zoneToUnlock,
                requirements, isTower)

TownHallUpgrades& TownHallUpgradeScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    // Appended without a look at what is there, so a second call lists the id twice. IsUnlocked
    // goes by this id, hence overrides must still call the base.
    record.PurchasedUpgrades.push_back(upgradeID);
    return record;
}

bool TownHallUpgradeScriptable::IsUnlocked() const { return TownHall().IsPurchased(upgradeID); }

LocalizedText TownHallUpgradeScriptable::WhyNot() const { return {"Overworld", "unlock_village_upgrade_lock"}; }

// Is about the price alone. Whether it is already bought or may be offered at all is for
// IsUnlocked and CanBeShown.
bool TownHallUpgradeScriptable::CanBePurchased() const { return Purse::OfAccount().CanPay(Cost()); }

TownHallUpgrades& TownHallZoneUnlockScriptable::ApplyUpgrade(TownHallUpgrades& record) const {
    TownHallUpgradeScriptable::ApplyUpgrade(record);
    // What is owed is noted before the change of scene begins. Without a scene manager the
    // purchase still counts, and only the change is left out.
    OverworldManagerTownhallUpgrade::Owe(*this);
    if (auto& scenes = Game().sceneTrantitionManager) scenes->ChangeScene(Scene::OverworldTownHallUpgrade);
    return record;
}
bool TownHallZoneUnlockScriptable::CanBeShown() const { return Condition::AreMet(requirements); }

LocalizedText TownHallZoneUnlockScriptable::WhyNot() const {
    // Names the first requirement that is not met; with none missing, the general text of the base
    // has to do.
    auto* missing = Condition::FirstMissing(requirements);
    return missing ? missing->Description() : TownHallUpgradeScriptable::WhyNot();
}

namespace {

// Kinds that differ from their base only in when they are shown. Those of zones ask the base as
// well, so the requirements from the data still hold: the airship needs them, a built bridge, and
// not to be repaired yet.
ANSWERS(TownHallArmoryUnlockUpgradeScriptable, TownHallUpgradeScriptable, CanBeShown, true)
ANSWERS(TownHallTavernUnlockUpgradeScriptable, TownHallUpgradeScriptable, CanBeShown, true)
ANSWERS(TownHallPerksUpgradeScriptable, TownHallUpgradeScriptable, CanBeShown, TownHall().isShrineUpgraded())
ANSWERS(TownHallRefineryUnlockUpgradeScriptable, TownHallUpgradeScriptable, CanBeShown, TownHall().isShrineUpgraded())
ANSWERS(TownHallTamerPostScriptable, TownHallUpgradeScriptable, CanBeShown, TownHall().isShrineUpgraded())
ANSWERS(TownHallBridgeBuildScriptable, TownHallZoneUnlockScriptable, CanBeShown,
        TownHallZoneUnlockScriptable::CanBeShown() && TownHall().isShrineUpgraded())
ANSWERS(TownHallAirshipCraftScriptable, TownHallZoneUnlockScriptable, CanBeShown,
        TownHallZoneUnlockScriptable::CanBeShown() && TownHall().isBridgeBuilt() && !TownHall().isAirshipRepaired())

class TownHallStylistUnlockUpgradeScriptable : public TownHallUpgradeScriptable {
    REFLECT_TYPE(TownHallStylistUnlockUpgradeScriptable, TownHallUpgradeScriptable)
    TownHallUpgrades& ApplyUpgrade(TownHallUpgrades& record) const override {
        // Kept as a flag besides the id, which the base call below adds.
        TownHall().isStylistUnlocked = true;
        return TownHallUpgradeScriptable::ApplyUpgrade(record);
    }
};

class TownHallArenaBuildScriptable : public TownHallUpgradeScriptable {
    REFLECT_TYPE(TownHallArenaBuildScriptable, TownHallUpgradeScriptable)
    TownHallUpgrades& ApplyUpgrade(TownHallUpgrades& record) const override { // joins the league as well
        // Without a leaderboard manager the arena is bought all the same, only without the
        // registration.
        if (auto* league = ArenaLeaderboardManager::Instance()) league->RegisterToLeaderboard();
        return TownHallUpgradeScriptable::ApplyUpgrade(record);
    }
    bool CanBeShown() const override { return TownHall().isShrineUpgraded() && !TownHall().isArenaUpgraded(); }
};

// The next difficulty of the tower, for who has a champion from the one before.
class TownHallTowerUpgradeScriptable : public TownHallZoneUnlockScriptable {
    REFLECT_TYPE(TownHallTowerUpgradeScriptable, TownHallZoneUnlockScriptable, difficultyLevel)

    int difficultyLevel = 0;

    TownHallUpgrades& ApplyUpgrade(TownHallUpgrades& record) const override {
        // Set outright, not raised to the greater of two values. It climbs only because CanBeShown
        // offers levels above the current one.
        TownHall().maxTowerDifficultyLevelUnlocked = difficultyLevel;
        return TownHallZoneUnlockScriptable::ApplyUpgrade(record);
    }
    bool CanBeShown() const override {
        // For level 3 some hero in the hall of fame needs level 2 or more, and the highest
        // unlocked must be below 3. An empty hall offers nothing. The base is not asked, so
        // requirements play no part here.
        bool hasWonTheOneBefore = std::ranges::any_of(
            Account().HallOfFameSlimes, [&](auto& hero) { return hero.TowerDifficultyLevel >= difficultyLevel - 1; });
        return TownHall().isEndlessTowerUnlocked && hasWonTheOneBefore &&
               TownHall().maxTowerDifficultyLevelUnlocked < difficultyLevel;
    }
    LocalizedText WhyNot() const override {
        return {"Overworld", TownHall().isEndlessTowerUnlocked ? "tower_easier_lock" : "tower_lock"};
    }
};

} // namespace
