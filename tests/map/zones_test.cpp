/*
 * Checks the zone and level definitions against what the game relies on: lists that aren't empty,
 * names that are found, texts that exist and upgrades that open the world in order. The tests
 * reach the zones through ZoneManager, and Build applies an upgrade to the account's town hall.
 * The unlocking goes in steps: a zone is completed, then the upgrade for the next group can be
 * shown, and building it opens that group.
 */
#include "city/town_hall_upgrade_scriptable.h"
#include "core/content_fixture.h"
#include "engine/text/texts.h"
#include "zones/zone_manager.h"

class ZonesTest : public ContentTest {
protected:
    static const ZoneManager& Zones() { return *ZoneManager::Instance(); }
    // Needs a name that exists, as the lookup gives null for others.
    static const ZoneDefinition& Zone(const char* name) { return *Zones().GetZoneByName(name); }
    static void Build(const Shared<TownHallUpgradeScriptable>& upgrade) {
        upgrade->ApplyUpgrade(Account().TownHallUpgrades);
    }
};

TEST_F(ZonesTest, EveryStoryZoneCanBePlayedToItsEnd) {
    for (auto& group : Zones().allZones)
        for (auto& zone : group->zones) {
            SCOPED_TRACE(zone->name);
            EXPECT_FALSE(zone->smallMaps.empty() || zone->largeMaps.empty() || zone->bossMaps.empty());
            EXPECT_LE(zone->mapDefinitions.size(), 9u); // as many levels have a stream of their own
            for (auto& level : zone->mapDefinitions)
                EXPECT_EQ(size_t(level->customPopupsCount), level->customTiles.list.size()) << level->name;
            // Resumed runs are repaired by what the names of boss maps say.
            for (auto& map : zone->bossMaps) EXPECT_NE(map->name.npos, map->name.find("Boss"));
            for (auto& map : zone->largeMaps) EXPECT_EQ(map->name.npos, map->name.find("Boss"));
            // The placeholder and the gold belong together: a text with {0} in a zone of 0 percent
            // fails, and so does a reward that the text doesn't tell.
            bool tellsGold = zone->zoneDescription.Text().find("{0}") != std::string::npos;
            EXPECT_EQ(tellsGold, zone->extraGoldRewardPercent != 0);
        }
}

TEST_F(ZonesTest, ZonesAndMapsAreFoundByName) {
    EXPECT_EQ(Zones().TutorialZoneDefinition(), Zones().GetZoneByName("TutorialZoneDefinition"));
    // Case counts here, and a miss gives null, whereas GetMap throws.
    EXPECT_FALSE(Zones().GetZoneByName("ruins_easy"));
    auto& ruins = Zone("Ruins_Easy");
    for (auto* map : {"Map_Small_2", "Map_Large_1", "Boss_Ruins"}) EXPECT_EQ(map, ruins.GetMap(map)->name);
    EXPECT_THROW(ruins.GetMap("Boss_Loft"), std::runtime_error);
}

TEST_F(ZonesTest, TheTownHallOpensTheWorldStepByStep) {
    auto& patch = *Zones().allZones[1];
    auto& cellar = *Zones().allZones[2];
    EXPECT_TRUE(Zone("Ruins_Easy").IsUnlocked());
    EXPECT_FALSE(Zone("Ruins_Medium").IsUnlocked());
    EXPECT_TRUE(patch.IsKnown());
    EXPECT_FALSE(patch.IsUnlocked() || cellar.IsKnown());

    auto& path = Zone("Patch_Easy").unlockUpgrade;
    EXPECT_FALSE(path->CanBeShown());
    ZoneManager::CompleteZone(Zone("Ruins_Easy"));
    EXPECT_TRUE(path->CanBeShown());
    Build(path);
    // Building one upgrade does two things: it opens its own group and makes the one after it
    // known.
    EXPECT_TRUE(patch.IsUnlocked() && cellar.IsKnown());
    EXPECT_FALSE(cellar.IsUnlocked());
}

TEST_F(ZonesTest, WhatIsMissingForAZoneCanBeSaid) {
    for (auto& upgrade : Registry().townhallUpgradeScriptables) {
        // Other kinds of upgrade cast to null, and the loop's condition then passes them over.
        auto zone = std::dynamic_pointer_cast<const TownHallZoneUnlockScriptable>(upgrade);
        for (size_t i = 0; zone && i < zone->requirements.size(); i++) {
            auto text = zone->requirements[i]->Description();
            EXPECT_TRUE(Texts::Has(text.table, text.key)) << text.key;
        }
    }
    // Of two lands the one that isn't won yet.
    auto& lands = Zone("Ruins_Medium").unlockUpgrade->requirements.back();
    EXPECT_EQ(lands->Description().key, "unlock_zone_ruins_easy");
    ZoneManager::CompleteZone(Zone("Ruins_Easy"));
    EXPECT_EQ(lands->Description().key, "unlock_zone_patch_easy");
}

TEST_F(ZonesTest, DrawingFromACloneLeavesTheDefinitionAlone) {
    auto& level = *Zone("Ruins_Easy").mapDefinitions[1];
    auto clone = level.Clone();
    // The tiles sit behind pointers, so a clone that copied just the list would let the 99 through
    // to the definition.
    clone->customTiles.list[0]->weight = 99;
    clone->customTiles.GetAndRemoveAtIndex(1);
    EXPECT_EQ(clone->customTiles.list.size() + 1, level.customTiles.list.size());
    EXPECT_EQ(1, level.customTiles.list[0]->weight);
}
