/*
 * Tests the content registry that the fixture instantiates from the game's own assets. Ids known
 * to code and saves must be present, the maps by id must lose no asset to a shared id, and lookups
 * by enemy, chest type, event name or event id must give the expected objects. Some tests
 * overwrite the registry's lists, which works because each test gets a fixture of its own.
 */
#include "core/asset_data_manager.h"

#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/content_fixture.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "events/map_event_asset.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "zones/zone_manager.h"

// Answers a question for the live state with a hero that the scene itself owns, so a test can set
// the seed directly on it.
struct Battle : LiveScene {
    Battle() : LiveScene(Kind::Battle) {}
    ::PlayerState* LiveState() const override { return &hero; }

    // Mutable because LiveState is const and yet hands out a pointer through which the hero may be
    // changed.
    mutable PlayerState hero;
};

class AssetDataManagerTest : public ContentTest {
protected:
    // Builds record, scene and enemy anew for each call, so that two calls differ in nothing but
    // the three arguments.
    std::string SoulItem(EnemyType type, const std::string& seed, int tile) {
        Saves().playerStateData = std::make_shared<PlayerStateData>();
        Saves().playerStateData->playerTileIndex = tile;
        Battle battle;
        battle.hero.GameSeed = seed;
        EnemyAIBase enemy;
        enemy.enemyType = type;
        return Registry().GetNecronomiconItemByEnemy(enemy)->name;
    }
};

// Everything that code or saves look up by a fixed id or name.
TEST_F(AssetDataManagerTest, HoldsWhatTheGameAsksFor) {
    auto& registry = Registry();
    for (int perk : {370580, 639816, 170070, 428138, 424580, 209510, 348066, 489226})
        EXPECT_TRUE(registry.AllPerksByID().contains(perk)) << perk;
    EXPECT_TRUE(registry.AllModifiersByID().contains(288666));
    EXPECT_FALSE(registry.AllModifiersByID().contains(0)); // means none in old saves
    std::set<int> upgrades;
    for (auto& upgrade : registry.townhallUpgradeScriptables) upgrades.insert(upgrade->upgradeID);
    // The set drops duplicates, so equal sizes prove that no two upgrades share an id.
    EXPECT_EQ(registry.townhallUpgradeScriptables.size(), upgrades.size());
    for (int building : {38614, 284900, 38620, 38618, 454366, 32964, 34868, 198526, 4382724})
        EXPECT_TRUE(upgrades.contains(building)) << building;
    EXPECT_EQ(8u, registry.AllPets.size());
    EXPECT_FALSE(registry.enemyDefinitions.empty());
    for (auto& ally : registry.allAllies) EXPECT_FALSE(ally->allyLevelDefinitions.empty()) << ally->id;
}

TEST_F(AssetDataManagerTest, EveryIdStandsForOne) {
    auto& registry = Registry();
    // Compares pointers: if two definitions had the same id, the lookup could return just one, and
    // the other would fail here.
    for (auto& enemy : registry.enemyDefinitions) EXPECT_EQ(enemy, registry.GetEnemy(enemy->enemyID)) << enemy->path;
    EXPECT_EQ(registry.AllPerks.size(), registry.AllPerksByID().size());
    EXPECT_EQ(registry.AllModifiers.size(), registry.AllModifiersByID().size());
    EXPECT_EQ(registry.AllPets.size(), registry.AllPetsByID().size());
    EXPECT_EQ(registry.AllPets.size(), registry.AllPetsByItemID().size());
    EXPECT_EQ(registry.allAllies.size(), registry.AllAllyByID().size());

    // A mistake there must not cost anybody the other perks.
    registry.AllPerks.insert(registry.AllPerks.begin(), registry.AllPerks[1]);
    // The maps follow the list only by being built again. With n perks and one copy, the list has
    // n + 1 entries and the map n.
    registry.BuildMaps();
    EXPECT_EQ(registry.AllPerks.size() - 1, registry.AllPerksByID().size());
}

TEST_F(AssetDataManagerTest, ChestsOfferWhatMayBeShown) {
    auto& registry = Registry();
    auto locked = std::make_shared<ItemScriptable>();
    // The fixture's new account doesn't meet this condition, so the item counts only where
    // requirements are ignored.
    locked->requirements = {Definitions::Find<Condition>("Conditions/ShrineUpgradeRequirement")};
    auto open = std::make_shared<ItemScriptable>();
    registry.ChestItems = {locked, open};
    registry.AscendedChestItems = {locked};
    auto count = [&](const char* type, bool ignore) {
        return registry.GetItemScriptableRandomList(type, ignore).size();
    };
    EXPECT_EQ(1u, count("NormalChest", false));
    EXPECT_EQ(2u, count("NormalChest", true));
    EXPECT_EQ(0u, count("AscendedChest", false));
    EXPECT_EQ(1u, count("AscendedChest", true));
    // An unknown type gives one item, as the ascended list does, and not the two of the normal
    // list.
    EXPECT_EQ(1u, count("Unheard of", true));
}

TEST_F(AssetDataManagerTest, FindsTheFirstEventOfAName) {
    auto event = [](float id) {
        auto made = std::make_shared<MapEventAsset>();
        made->eventData.eventName = "Well";
        made->eventData.eventID = id;
        return made;
    };
    Registry().MapEventsByZone = {{"A", {event(1)}}, {"B", {event(2)}}};
    EXPECT_EQ(1, Registry().GetMapEvent("Well")->eventData.eventID);
    // A number selects the lookup by id, which reaches the event in zone B that its name can't
    // reach.
    EXPECT_TRUE(Registry().GetMapEvent(2.f));
    EXPECT_FALSE(Registry().GetMapEvent("Tap"));
    EXPECT_EQ(1u, Registry().GetMapEventListFromZone("B")->size());
}

TEST_F(AssetDataManagerTest, ASoulBecomesTheSameItemWheneverTheSameRunAsks) {
    EXPECT_EQ("invitation_creased", SoulItem(EnemyType::Companion, "1", 0));
    EXPECT_EQ("invitation_royal", SoulItem(EnemyType::Boss, "1", 0));
    // A seed that is no number draws as "0" does.
    EXPECT_EQ(SoulItem(EnemyType::Common, "0", 5), SoulItem(EnemyType::Common, "no number", 5));
    std::map<std::string, int> drawn;
    for (int tile = 0; tile < 300; tile++) drawn[SoulItem(EnemyType::Common, "77", tile)]++;
    // Two draws in three should be the neat one, 200 of 300. The tolerance of 40 is about five
    // standard deviations (8.2 each), and the sum below shows that nothing else was drawn.
    EXPECT_NEAR(200, drawn["invitation_neat"], 40);
    EXPECT_EQ(300, drawn["invitation_neat"] + drawn["invitation_scented"]);
}
