/*
 * Checks how maps are filled, recorded, walked and put in order, working on the map objects
 * directly without any touch. Begin() starts a fresh run from a seed, the tests then adjust its
 * record, and Make() builds a map that fills itself from seed and record. This order matters,
 * because the zone, level and daily flag have to be in the record before a map is filled. Maps are
 * compared through a text that covers both their tiles and the random numbers those tiles will
 * draw later.
 */
#include <ranges>

#include "battle/combatants/enemy_ai_base.h"
#include "core/game_test.h"
#include "core/seed_manager.h"
#include "events/map_event_asset.h"
#include "map/bezier_spline.h"
#include "map/map.h"
#include "map/map_utils.h"
#include "zones/zone_manager.h"

namespace {

// The rules of maps, without anything to be seen.
class GeneratedMapTest : public GameTest {
protected:
    void SetUp() override {
        ASSERT_LT(StartGame(), 5);
        Begin("123");
    }

    // Sets the seed on the hero before the save's base state and the random streams are made from
    // it. Calling it again within a test starts over with a new hero and so forgets the map
    // recorded before.
    static void Begin(const std::string& seed) {
        auto hero = NewHero();
        hero->GameSeed = seed;
        hero->playerTileIndex = -1;
        Game().saveManager->InitBaseState(hero);
        SeedManager::Instance()->StartNewRun(seed);
        Game().SetupState(hero);
    }

    // Fills from the record if the run has already made this map, and generates it otherwise.
    static GeneratedMap& Make(const std::string& name) {
        auto& map = *Object::Instantiate("Maps/" + name)->Get<GeneratedMap>();
        map.Fill();
        return map;
    }
    // What stands where, and what will come of it.
    static std::string Content(const GeneratedMap& map) {
        // The saved form tells what a tile is now, and the next number of each stream tells what
        // its event, enemies and loot will be. Drawing these numbers advances the streams, so a
        // second call on the same map object would give a different text.
        std::string all;
        for (auto* tile : map.AllMapTiles()) {
            auto& streams = tile->SeedSubSystem();
            all += WriteValue(MapUtils::Memento(*tile), JsonForm::Save);
            for (auto* stream :
                 {&streams.EventsSeededSystem, &streams.EnemySeededSystem, &streams.ResourcesSeededSystem})
                all += " " + std::to_string(stream->Random.Next());
            all += "\n";
        }
        return all;
    }
    static int Count(const GeneratedMap& map, MapTileType type) {
        auto& tiles = map.AllMapTiles();
        return int(std::count_if(tiles.begin(), tiles.end(), [&](auto* tile) { return tile->type == type; }));
    }
};

TEST_F(GeneratedMapTest, GivesEqualRunsEqualMapsAndRestoresThem) {
    auto first = Content(Make("Map_Small_1"));
    EXPECT_EQ(Content(Make("Map_Small_1")), first); // from the record

    Begin("123");
    // Moves the run's own stream on by one. The map must not depend on it, or the number of
    // earlier fights would change the maps to come.
    SeedManager::Instance()->RunRandom->Next(); // whatever was fought before
    EXPECT_EQ(Content(Make("Map_Small_1")), first);
    Begin("124");
    EXPECT_NE(Content(Make("Map_Small_1")), first);
    Begin("123");
    // The level counts as well as the seed: the same drawing is filled differently further on in a
    // run.
    Record().mapLevel = 1;
    EXPECT_NE(Content(Make("Map_Small_1")), first);
}

TEST_F(GeneratedMapTest, ADailyRunAsksNothingOfTheAccount) {
    auto maps = [] {
        std::string all;
        for (int seed = 0; seed < 12; seed++) {
            // Begin() brings a new hero, so the daily flag has to be set again for each seed.
            // Twelve seeds give a difference that shows only now and then a chance to appear.
            Begin(std::to_string(seed));
            Record().IsDailyRun = true;
            all += Content(Make("Map_Large_1"));
        }
        return all;
    };
    auto newcomers = maps();
    Account().TownHallUpgrades.PurchasedUpgrades = {32964, 38620}; // stable and tavern
    // Lets the game take in the upgrades before the same twelve maps are made again.
    Game().ValidateState();
    EXPECT_EQ(maps(), newcomers);
}

// Every level of every zone has room on every map that it may get.
TEST_F(GeneratedMapTest, FillsEveryMapOfEveryZoneAsItsLevelSays) {
    for (auto& [name, zone] : ZoneManager::Instance()->ZoneDefinitionsMap())
        for (size_t level = 0; level < zone->mapDefinitions.size(); level++) {
            auto& definition = *zone->mapDefinitions[level];
            if (zone->enemyStartingLevel > 0 || name.ends_with("_Hard")) continue; // the same levels again
            for (auto& drawing : definition.mapSize == MapSizeType::Large ? zone->largeMaps : zone->smallMaps) {
                SCOPED_TRACE(name + " " + std::to_string(level) + " " + drawing->name);
                Begin("7");
                // Zone and level are written after Begin(), which resets the record, and before
                // Fill(), which reads them.
                Record().zoneLevel = name;
                Record().mapLevel = int(level);
                auto& map = *drawing->mapTemplate.Instantiate()->Get<GeneratedMap>();
                if (map.hardcoded || map.isTower) continue;
                map.Fill();
                // The two are the guards in front of the key and the door, checked below. With an
                // extraEnemyCount of 3 the map must have 5 encounters.
                EXPECT_EQ(Count(map, MapTileType::ENCOUNTER), 2 + definition.extraEnemyCount);
                EXPECT_EQ(Count(map, MapTileType::CUSTOM), definition.customPopupsCount);
                EXPECT_EQ(Count(map, MapTileType::RESOURCE), definition.resourcesTilesCount);
                EXPECT_EQ(map.keyMapTile->connectedTiles[0]->type, MapTileType::ENCOUNTER);
                EXPECT_EQ(map.doorMapTiles[0]->connectedTiles[0]->type, MapTileType::ENCOUNTER);
                EXPECT_EQ(map.startingTile->type, MapTileType::NONE);
                std::vector<size_t> groups;
                // Counts only the companions of the first enemy: a tile with three enemies adds 2,
                // and a tile with one adds nothing.
                for (auto* tile : map.AllMapTiles())
                    if (tile->currentEnemy.size() > 1) groups.push_back(tile->currentEnemy.size() - 1);
                std::sort(groups.begin(), groups.end());
                auto wanted = MapUtils::GetEnemyExtraGroups(definition);
                // Only the groups found are sorted here, so the wanted ones have to come in
                // ascending order already. The copy merely gives both the same element type.
                EXPECT_EQ(groups, std::vector<size_t>(wanted.begin(), wanted.end()));
                map.GetObject().Destroy();
            }
        }
}

TEST_F(GeneratedMapTest, MeetsEverybodyBeforeAnybodyComesAgain) {
    auto& kinds = ZoneManager::Instance()->GetZoneByName("Ruins_Easy")->mapDefinitions[0]->encounterTiles.list;
    std::map<std::string, int> met;
    // Starting each kind at 0 lets those never met count in the minimum. An enemy from outside the
    // list makes at() throw.
    for (auto& kind : kinds) met[kind->enemy->enemyID] = 0;
    for (size_t map = 0; map < 2 * kinds.size(); map++) {
        // Forgets only the recorded map, so a new one is generated while the run goes on and
        // remembers whom the hero has met.
        Record().mapData = {};
        for (auto* tile : Make("Map_Small_1").AllMapTiles())
            if (tile->type == MapTileType::ENCOUNTER) met.at(tile->currentEnemy[0]->enemyID)++;
        auto [least, most] = std::ranges::minmax(met | std::views::values);
        // Holds after each map, not just at the end: with 5 kinds and 7 encounters, two kinds have
        // come twice and three once.
        EXPECT_LE(most - least, 1) << "after map " << map;
    }
    // The spread alone would also be fine if nobody had ever been met. This makes sure that the
    // kinds really came round again.
    EXPECT_GE(met.begin()->second, 3);
}

TEST_F(GeneratedMapTest, LetsNobodyPastWhatIsNotCleared) {
    auto& map = Make("Map_Small_3"); // start - 1 - 3, then left 4 5 10 and right 7 8, which meet in 10
    // Empties the whole map, so that only what block() sets stands in the way.
    for (auto* tile : map.AllMapTiles()) {
        tile->type = MapTileType::NONE;
        tile->Init();
    }
    auto block = [&](const char* name, bool blocks) { map.FindTile(name)->isOcupated = blocks; };
    // Lists the tiles the hero would step on, without the one he starts from. An empty text means
    // there is no way.
    auto way = [&](const char* from, const char* to) {
        std::string names;
        for (auto& road : map.FindWay(*map.FindTile(from), *map.FindTile(to)))
            names += road.endTile->GetObject().name + " ";
        return names;
    };
    EXPECT_EQ(way("start", "10"), "1 3 4 5 10 ");
    block("4", true);
    // Both sides are equally long, so the blocked 4 is what sends the hero to the right.
    EXPECT_EQ(way("start", "10"), "1 3 7 8 10 ");
    // A blocked tile can still be the goal, it just cannot be passed. Otherwise nobody could walk
    // up to an enemy.
    EXPECT_EQ(way("start", "4"), "1 3 4 ");
    block("7", true);
    EXPECT_EQ(way("start", "10"), "");
    EXPECT_EQ(way("start", "door"), "");
    EXPECT_EQ(map.UnlockedTiles(nullptr).size(), 6u); // start, 1, 2, 3 and the two in the way
    block("7", false);
    // 4 is still blocked, but a way may begin on such a tile.
    EXPECT_EQ(way("4", "10"), "5 10 "); // on, since the start leads there too
}

TEST_F(GeneratedMapTest, LeadsThroughTheMapsOfAZoneToItsBoss) {
    auto& zones = *ZoneManager::Instance();
    for (auto* name : {"Ruins_Easy", "Loft_Easy"}) {
        auto zone = zones.GetZoneByName(name);
        Record().zoneLevel = name;
        Record().mapLevel = 0;
        Record().completedMaps.clear();
        std::vector<std::string> played{Map::GetMapDefinition(*zone, 0, {})};
        for (auto& definition : zone->mapDefinitions) {
            // GetNextMap() goes by the record, so the map just played and the raised level must be
            // there before it is asked.
            Record().currentMapData = played.back();
            Record().mapLevel++;
            played.push_back(Map::GetNextMap());
            (void)definition;
        }
        // There is one step for each level, so the last step leads beyond them, and that is where
        // the boss waits.
        EXPECT_EQ(played.back(), zone->bossMaps[0]->name);
        EXPECT_EQ(std::set<std::string>(played.begin(), played.end()).size(), played.size()) << "a map came twice";
    }
    // More maps of a size than there are, and more levels than a seed was made for.
    auto ruins = zones.GetZoneByName("Ruins_Easy");
    std::vector<std::string> all;
    for (auto* maps : {&ruins->largeMaps, &ruins->smallMaps})
        for (auto& map : *maps) all.push_back(map->name);
    auto large = std::vector(all.begin(), all.begin() + 3);
    // The large maps were listed first, so these three use them up and a small one has to step in.
    EXPECT_TRUE(Map::GetMapDefinition(*ruins, 1, large).starts_with("Map_Small"));
    // Once everything has been played, maps may repeat, but not the latest one straight away.
    EXPECT_NE(Map::GetMapDefinition(*ruins, 1, all), all.back());
    // A level beyond the zone's list leads to the boss map instead of reading past the end.
    EXPECT_EQ(Map::GetMapDefinition(*ruins, 14, {}), "Boss_Ruins");
}

TEST_F(GeneratedMapTest, ATileMayHaveABackdropOfItsOwn) {
    Record().zoneLevel = "Cellar_Easy";
    auto& map = Make("Boss_Cellar");
    // Tile 7 brings its own backdrop, while tile 4 falls back to that of the zone.
    EXPECT_EQ(map.FindTile("7")->BattleEnviroment(), "CavernEnviroment");
    EXPECT_EQ(map.FindTile("4")->BattleEnviroment(), "CellarEnviroment");
}

TEST_F(GeneratedMapTest, GivesEveryCurveAnEqualPartOfTheWay) {
    auto* object = Object::Create("Way");
    auto& way = object->Add<BezierSpline>();
    // Seven points make two cubic curves that share the fourth point. The first is 3 long and the
    // second 6, yet each gets half of the range: 0.5 is the joint, and 0.75 is the middle of the
    // second curve, at z = 3. Values outside 0 to 1 stop at the ends.
    way.points = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {3, 0, 2}, {3, 0, 4}, {3, 0, 6}};
    EXPECT_EQ(way.GetPoint(-1), vec3(0));
    EXPECT_EQ(way.GetPoint(0.5f), vec3(3, 0, 0));
    EXPECT_EQ(way.GetPoint(0.75f), vec3(3, 0, 3));
    EXPECT_EQ(way.GetPoint(2), vec3(3, 0, 6));
    EXPECT_EQ(way.GetDirection(0.25f), vec3(1, 0, 0));
    way.points = std::vector<vec3>(4, vec3(1));
    // With all points in one place there is no direction. The answer has to be zero, not the
    // result of dividing by a length of zero.
    EXPECT_EQ(way.GetDirection(0.5f), vec3(0));
    object->Destroy();
}

} // namespace
