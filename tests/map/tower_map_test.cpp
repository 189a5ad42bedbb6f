/*
 * Checks a tower floor by floor: which tile a chosen stop leads to, which foes come in pairs,
 * which doors open, how curses are shown and what a reset clears. SetUp puts a champion on floor 3
 * of Tower_Easy into the account, and the tests reach that state through Tower(). Enter writes
 * tile data into the player's map data and fills a floor from it. The last two tests go further,
 * one through Run::Start onto the map itself, the other through a restart of the game.
 */
#include "battle/combatants/enemy_ai_base.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "core/game_test.h"
#include "core/seed_manager.h"
#include "engine/numbers.h"
#include "map/map_player_stats_ui.h"
#include "map/map_utils.h"
#include "map/tower_map.h"
#include "perks/modifiers/modifier.h"
#include "run/run.h"
#include "zones/tower_manager.h"
#include "zones/tower_map_definition.h"
#include "zones/zone_manager.h"

namespace {

class TowerMapTest : public GameTest {
protected:
    void SetUp() override {
        // A fatal failure here leaves SetUp, and GoogleTest then skips the body of the test, so
        // none runs on half a state.
        ASSERT_LT(StartGame(), 5);
        auto champion = NewHero();
        champion->isChampion = true;
        champion->zoneLevel = "Tower_Easy";
        champion->playerTileIndex = -1;
        Account().AllTowerStates.push_back({.Champion = champion, .CurrentFloor = 3});
        Saves().InitBaseState(champion);
        SeedManager::Instance()->StartNewRun("123");
        Game().SetupState(champion);
    }
    static TowerState& Tower() { return *TowerManager::SelectedTowerState(); }

    // Goes to such a stop, or back to the one that was chosen.
    static GeneratedMap& Enter(std::optional<TowerNodeType> stop) {
        // Without a stop the tile data of the call before is used again, so the same floor is
        // filled a second time.
        if (stop) {
            // A new generator with the same number, so the same stop is drawn alike in every call.
            // The zone goes in as a clone, which keeps whatever the draw does to it out of the
            // shared definition. Both 3s match the CurrentFloor of SetUp.
            SeededRandom random(5);
            auto& manager = *TowerManager::Instance();
            Game().CurrentPlayerState()->mapData.tilesData = {TowerGeneratedMap::SetupTowerMapTileData(
                random, *manager.CurrentTowerZone().Clone(), *manager.allFloorTowerMapDefinitions[3], *stop, 3)};
        }
        auto& map = *Object::Instantiate("Maps/Tower_Floor")->Get<GeneratedMap>();
        map.Fill();
        return map;
    }
};

TEST_F(TowerMapTest, HoldsWhatWasChosenAndNeedsNoKey) {
    struct Case {
        TowerNodeType stop;
        MapTileType type;
        std::string dialog;
    };
    for (auto& [stop, type, dialog] : {Case{TowerNodeType::Encounter, MapTileType::ENCOUNTER, ""},
                                       Case{TowerNodeType::Boss, MapTileType::ENCOUNTER, ""},
                                       Case{TowerNodeType::Chest, MapTileType::CUSTOM, "ChestPopup"},
                                       Case{TowerNodeType::Campfire, MapTileType::CUSTOM, "RestPopup"},
                                       Case{TowerNodeType::Shop, MapTileType::CUSTOM, "ShopPopup"},
                                       Case{TowerNodeType::Entrance, MapTileType::NONE, ""}}) {
        SCOPED_TRACE(int(stop));
        auto* tile = Enter(stop).FindTile("1");
        EXPECT_EQ(tile->type, type);
        EXPECT_EQ(tile->popupName, dialog);
        // Both sides are true for a Shop, whose enemy must be empty, and false for a Boss, which
        // must have one.
        EXPECT_EQ(tile->currentEnemy.empty(), type != MapTileType::ENCOUNTER);
        EXPECT_TRUE(Game().playerState->hasKey);
    }
}

TEST_F(TowerMapTest, SomeFoesBringAFriend) {
    auto& manager = *TowerManager::Instance();
    SeededRandom random(5);
    // A set, so that pairs met again don't count twice and the names come out sorted for
    // ElementsAre below.
    std::set<std::string> pairs;
    auto zone = manager.CurrentTowerZone().Clone();
    for (int i = 0; i < 40; i++) {
        auto node = TowerGeneratedMap::SetupTowerMapTileData(random, *zone, *manager.allFloorTowerMapDefinitions[3],
                                                             TowerNodeType::Encounter, 3);
        auto met = MapUtils::ReadEnemies(node.data);
        if (met.size() < 2) continue;
        ASSERT_EQ(met.size(), 2u);
        auto& friends = met[0]->alliesDefinition.list;
        EXPECT_TRUE(std::ranges::any_of(friends, [&](auto& each) { return each->enemy->enemyID == met[1]->enemyID; }));
        pairs.insert(met[0]->enemyID);
    }
    EXPECT_THAT(pairs, testing::ElementsAre("PantryAnt", "RadishRascal", "WaspDuelist"));
}

TEST_F(TowerMapTest, GivesTheSameChanceToTheSameFloorOnly) {
    int seed = Enter(TowerNodeType::Shop).FindTile("1")->Seed();
    EXPECT_EQ(Enter({}).FindTile("1")->Seed(), seed);
    // The seed of a tile takes in the number of resets: a second look at the floor gives the same,
    // a look after a reset another.
    Tower().TotalResets++;
    EXPECT_NE(Enter({}).FindTile("1")->Seed(), seed);
}

TEST_F(TowerMapTest, HasADoorForEachDifficultyThatIsOpen) {
    Account().TownHallUpgrades.maxTowerDifficultyLevelUnlocked = 1;
    auto& door = Object::Create("Door")->Add<TowerDoorMapTile>();
    for (door.difficulty = 0; door.difficulty < 3; door.difficulty++) EXPECT_EQ(door.CanOpen(), door.difficulty <= 1);
    door.GetObject().Destroy();
}

TEST_F(TowerMapTest, ShowsAndExplainsEveryCurseThatAChampionCarries) {
    Tower().CurrentFloor = 0;
    auto champion = Game().CurrentPlayerState();
    std::set<ModifierType> types;
    // insert tells whether the type is new, so the first curse of a type is carried and later ones
    // of that type are passed over.
    for (auto& curse : AssetDataManager::Instance()->AllModifiers)
        if (types.insert(curse->modifierType).second) champion->CurrentModifiers.push_back(curse->ID);
    ::Run::Start(champion, ZoneManager::Instance()->GetZoneByName("Tower_Easy"));
    Wait("MapV2/Hud", 20);
    Run(3);
    auto& curses = Hero().AllModifiers;
    // The first icon and the last one. Icons count from 1 and the list from 0: with 9 curses, #9
    // shows curses[8].
    for (size_t i : {size_t(1), curses.size()}) {
        auto icon = "Curses/ModifierIcon#" + std::to_string(i);
        EXPECT_EQ(Find(icon).GetRect()->Size(), vec2(76)) << "none is squeezed";
        Tap(icon);
        Wait('"' + curses[i - 1]->Description() + '"');
    }

    auto& page = *Find("Hud/Safe/Hero").Get<MapPlayerStatsUI>(); // one of them hides the health of who carries it
    Wait("\"?\?/?\?\"");
    auto other = PlayerState::NewHero(*Game().GetDeravClass(PlayerClass::THIEF));
    page.UpdateView(*other);
    auto healthOf = [](const PlayerState& hero) {
        return '"' + NumberText(hero.baseStats.CurrentHP) + " / " + NumberText(hero.baseStats.MaxHP()) + '"';
    };
    Wait(healthOf(*other));
    Hero().ReplaceModifiers({}); // the page follows by itself
    Wait(healthOf(Hero()));
}

TEST_F(TowerMapTest, BeginsAnewFromTheBottom) {
    Tower().Initialized = true;
    Tower().VisitedNodes = {0, 2, 1};
    Tower().AcknowledgedNodifiersFloors = {2};
    TowerManager::Instance()->AddAResetToTheCurrentTower();
    // The test saves nothing itself: what is read after the restart must have been stored without
    // its help.
    Kill();
    ASSERT_LT(StartGame(), 5);
    auto& tower = Account().AllTowerStates.at(0);
    EXPECT_EQ(tower.CurrentFloor, 0);
    EXPECT_EQ(tower.TotalResets, 1);
    EXPECT_FALSE(tower.Initialized);
    EXPECT_TRUE(tower.VisitedNodes.empty());
    EXPECT_TRUE(tower.AcknowledgedNodifiersFloors.empty());
}

} // namespace
