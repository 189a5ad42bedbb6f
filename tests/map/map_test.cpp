/*
 * Plays a run on its map by touch: the hero walks, gathers, finds the key, passes the door and
 * comes back after a restart. Each test begins on the same fixed drawing, so tiles can be called
 * by name, while what lies on them comes from the generator. Tests therefore empty the encounters
 * first when the hero has to get through, and Resume() restarts the game to show what was really
 * saved. References to tiles, and into the record, belong to the running game and should be
 * fetched again after a restart.
 */
#include "battle/combatants/pet_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_state.h"
#include "core/game_test.h"
#include "core/resources_manager.h"
#include "engine/draw/camera.h"
#include "engine/motion/animator.h"
#include "engine/storage/preferences.h"
#include "events/event_run.h"
#include "events/map_event_asset.h"
#include "items/item_data.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "map/map_camera.h"
#include "map/map_tile_view.h"
#include "map/map_ui.h"
#include "map/player_map_character_view.h"

namespace {

// A run on its maps, played by touch.
class MapTest : public GameTest {
protected:
    void SetUp() override {
        ASSERT_LT(StartGame(), 5);
        auto hero = NewHero();
        hero->currentMapData = "Map_Small_3"; // start - 1 - 3, then left 4 5 6 key and right 7 8 9 door; 10 between
        Enter(hero);
    }

    // Waits up to 5 seconds for the map scene and its map, then 2 more for things to settle. The
    // scene's name is tested first, so the Map instance is only asked once its scene is active.
    // Running out of time is not reported here and shows in the checks that follow.
    void Enter(HeroRecord hero) {
        Game().ContinueGame(hero, true);
        for (int i = 0; i < 50 && !(Scenes::Active().name == "MapV2" && ::Map::Instance()->currentMap); i++) Run(0.1f);
        Run(2);
    }
    // The record handed on is the one the restarted game has loaded, so changes that were never
    // saved are lost.
    void Resume() {
        Kill();
        ASSERT_LT(StartGame(), 5);
        Enter(Game().CurrentPlayerState());
    }

    // The leading colons are needed because this function hides the class of the same name.
    static ::Map& Map() { return *::Map::Instance(); }
    static MapTile& Tile(const std::string& name) { return *Map().currentMap->FindTile(name); }
    static std::string HeroAt() { return Map().currentPlayerTile->GetObject().name; }
    static MapTile* First(MapTileType type) {
        for (auto* tile : Map().currentMap->AllMapTiles())
            if (tile->type == type) return tile;
        return nullptr;
    }
    // Each loop ends only because ClearTile() changes the type of the tile, so that First() finds
    // another one or none. Resources are left lying.
    static void ClearEncounters() {
        while (auto* tile = First(MapTileType::ENCOUNTER)) tile->ClearTile();
        while (auto* tile = First(MapTileType::EVENT)) tile->ClearTile();
        while (auto* tile = First(MapTileType::CUSTOM)) tile->ClearTile();
    }
    // Switches to the view from above if it is not on yet, then taps the tile and waits up to 10
    // seconds until input is free again. It doesn't check that the hero arrived, since some tests
    // expect him to stay.
    void Walk(const std::string& tile) {
        if (!Map().mapCamera->CenitalModeOn()) {
            Tap("Hud/Safe/Above");
            Run(1);
        }
        Tap("Tiles/" + tile);
        for (int i = 0; i < 100 && Map().BlockInput; i++) Run(0.1f);
        Run(0.2f);
    }
};

TEST_F(MapTest, GathersOnceWhatLiesOnTheWay) {
    ClearEncounters();
    Run(4);
    auto* found = First(MapTileType::RESOURCE);
    ASSERT_TRUE(found);
    // Copies, like the name below: walking there empties the tile, and the restart later replaces
    // the whole map.
    auto resource = *found->resourceData;
    auto name = found->GetObject().name;
    Walk(name);
    EXPECT_EQ(HeroAt(), name);
    // Asks the game anew at each call, so it still works after Resume().
    auto held = [&] { return Game().resourcesManager->GetResources(resource.resourceType)->PlayerStateAmount(); };
    EXPECT_EQ(held(), resource.amount);
    // The hero already stands there, and the tile must not give its resource a second time.
    Tap("Tiles/" + name);
    Run(1);
    EXPECT_EQ(held(), resource.amount);

    Resume();
    EXPECT_EQ(HeroAt(), name);
    EXPECT_EQ(Tile(name).type, MapTileType::NONE);
    EXPECT_EQ(held(), resource.amount);
}

TEST_F(MapTest, APetWalksAtTheHerosSideWhileItLives) {
    auto isThere = [] { return ::Map::Instance()->GetObject().Root().FindBelow("bat") != nullptr; };
    auto isThereLater = [&] {
        // The pet on the map follows a save, so a change to the cards shows only after this and a
        // moment's time.
        Game().SavePlayerState();
        Run(0.2f);
        return isThere();
    };
    EXPECT_FALSE(isThereLater());
    auto& items = *Game().playerState->currentInventory;
    items.Init(PlayerState::inventorySize, {});
    Game().playerState->AddItem(*AssetDataManager::Instance()->AllPetsByID().at("bat")->petItem, {0, 0}, true);
    EXPECT_TRUE(isThereLater());
    Account().TownHallUpgrades.PurchasedUpgrades = {32964};
    // The upgrades belong to the account, not to the hero, and have to be written before Resume()
    // ends the game.
    Saves().SaveGameState();
    Resume();
    EXPECT_TRUE(isThere());
    // The card stays in its slot and only its stored state says the pet is dead, so having the
    // card is not enough.
    Game().playerState->currentInventory->FindState({0, 0})->metadata = ToSaveText(PetItemData{.IsDead = true});
    EXPECT_FALSE(isThereLater());
}

TEST_F(MapTest, ShowsOnlyAPetThatWillFight) {
    Account().TownHallUpgrades.PurchasedUpgrades = {32964};
    auto& hero = *Game().playerState;
    hero.currentInventory->Init(PlayerState::inventorySize, {});
    auto isThere = [] { return ::Map::Instance()->GetObject().Root().FindBelow("bat") != nullptr; };
    auto put = [&](const WholeCard& card, vec2 cell) {
        hero.AddItem(card, cell, true);
        Game().SavePlayerState();
        Run(0.2f);
    };
    // The bat's card goes into the last cell, which leaves the cells before it free for a guest
    // who comes first.
    put({AssetDataManager::Instance()->AllPetsByID().at("bat")->petItem->ItemID}, {2, 1});
    EXPECT_TRUE(isThere());
    EXPECT_TRUE(Find("Pet/Frame").IsActiveInTree());
    put({302, 0, R"({"MonsterID": "MossSnail", "ZoneID": "Ruins_Easy"})"}, {0, 0}); // first, and there is one place
    EXPECT_FALSE(isThere());
    EXPECT_FALSE(Find("Pet/Frame").IsActiveInTree());
}

TEST_F(MapTest, LeadsWithTheKeyThroughTheDoorToTheNextMap) {
    Walk("door"); // nobody gets past the guards
    EXPECT_EQ(HeroAt(), "start");
    ClearEncounters();
    Run(4);
    // Without the key the hero may step up to the door, but the map stays and input is given back.
    Walk("door"); // locked
    EXPECT_EQ(HeroAt(), "door");
    EXPECT_FALSE(Map().BlockInput);
    Walk("key");
    EXPECT_TRUE(Game().playerState->hasKey);
    Resume();
    EXPECT_EQ(HeroAt(), "key");
    EXPECT_TRUE(Game().playerState->hasKey);

    auto first = Record().currentMapData;
    Walk("door");
    // Time for the change of maps, which starts by itself when the hero reaches the door with the
    // key.
    Run(4);
    EXPECT_EQ(Record().mapLevel, 1);
    EXPECT_NE(Record().currentMapData, first);
    EXPECT_EQ(HeroAt(), "start");
    // The key is used up, so the next map's door needs one of its own.
    EXPECT_FALSE(Game().playerState->hasKey);
    auto next = Record().currentMapData;
    auto tiles = ToSaveText(Record().mapData);
    Resume();
    EXPECT_EQ(Record().mapLevel, 1);
    EXPECT_EQ(Record().currentMapData, next);
    // Equal text means that the new map was restored from the record instead of being filled
    // again.
    EXPECT_EQ(ToSaveText(Record().mapData), tiles);
}

TEST_F(MapTest, ShowsWhereToGoOn) {
    auto glows = [](const char* tile) { return Tile(tile).view->GetObject().Find("Glow")->IsActiveInTree(); };
    EXPECT_FALSE(glows("key")) << "it is guarded";
    ClearEncounters();
    while (auto* tile = First(MapTileType::RESOURCE)) tile->ClearTile();
    Run(4);
    EXPECT_TRUE(glows("key") && !glows("door"));
    Tap("Tiles/1"); // the door is far away
    Run(2);
    // Moves the hero directly, so the key need not be on the screen to be tapped.
    Map().MoveTo(Tile("key"));
    Run(4);
    EXPECT_TRUE(glows("door") && !glows("key"));
    // The door was far off before, so its height on the screen shows that the camera has brought
    // it between the lower edge and the panels.
    float height = Camera::Main()->ToScreen(Tile("door").GetTransform().Position()).y;
    EXPECT_TRUE(height > 220 && height < Map().mapUI->PanelsEnd()) << height;
}

TEST_F(MapTest, GoesOnWithoutWhatTheGameNoLongerKnows) {
    auto& tiles = Record().mapData.tilesData;
    // Breaks the record in four places: an unknown enemy, an unknown event on a tile listed twice,
    // a hero on a tile that does not exist, and an open popup for an unknown event.
    tiles[0] = {.id = tiles[0].id, .data = R"(["NobodyAtAll"])", .seed = 1, .type = MapTileType::ENCOUNTER};
    tiles.push_back({.id = tiles[1].id, .data = "NoSuchEvent", .seed = 1, .type = MapTileType::EVENT});
    Record().playerTileIndex = 99;
    Record().lastPopupOpened = {.type = PopupType::EVENT, .popupName = "EventPopup", .eventID = 77};
    Game().SavePlayerState();
    // Copied, because the tiles are a reference into a record that Resume() replaces.
    auto id = tiles[0].id;
    Resume();
    EXPECT_EQ(HeroAt(), "start");
    EXPECT_EQ(Tile(id).type, MapTileType::NONE);
    EXPECT_FALSE(Record().lastPopupOpened);
    // Taking the errors also empties the list, so the count further down starts from none.
    EXPECT_EQ(TakeErrors().size(), 3u);

    Record().currentMapData = "Map_Gone";
    Game().SavePlayerState();
    Resume();
    // An unknown map is replaced by one that suits the level, and the run goes on.
    EXPECT_TRUE(Record().currentMapData.starts_with("Map_Small"));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(MapTest, WalksOnWhereThereIsNothingToDecide) {
    ClearEncounters();
    Run(4);
    auto& tile = Tile("1");
    // Turns the tile into an event by hand, and sets the popup name along with it to match the
    // event.
    tile.type = MapTileType::EVENT;
    tile.currentEvent = AssetDataManager::Instance()->GetMapEvent("TwistedGift")->GetClone();
    tile.popupName = tile.currentEvent->EventPopupTemplate;
    auto& perks = const_cast<ClassScriptable&>(*Game().playerState->currentClassData()).allPosiblePerks;
    // Empties the list of perks in the class data itself, which is shared, and keeps the old one.
    // It has to be put back at the end, or later tests would find a class without perks.
    auto known = std::exchange(perks, {}); // nobody can own them all yet
    Walk("1");
    Run(1);
    // With no perk to offer there is nothing to choose, so the event must clear itself and let the
    // hero go on.
    EXPECT_EQ(tile.type, MapTileType::NONE);
    Walk("3");
    EXPECT_EQ(HeroAt(), "3");
    perks = known;
}

TEST_F(MapTest, TheHeroLooksAtWhoeverHeMeets) {
    ClearEncounters();
    Run(4);
    // The figure is mirrored by its horizontal scale: -1 looks left and 1 looks right.
    auto looksTo = [] {
        auto* figure = Scenes::FindFirst<PlayerMapCharacterView>()->GetObject().GetInChildren<Animator>();
        return figure->GetTransform().LocalScale().x;
    };
    Walk("4"); // to the left of all before it
    EXPECT_EQ(looksTo(), -1);
    Walk("3");
    Tile("4").type = MapTileType::CUSTOM;
    Tile("4").popupName = "ShopPopup";
    Walk("4");
    // He walked to the left again, but now somebody stands on the tile, and he turns to face them
    // instead of keeping the direction of his walk.
    EXPECT_EQ(looksTo(), 1);
}

TEST_F(MapTest, OpensWithAllThatCanBeReachedInSight) {
    for (auto* drawing : {"Map_Large_1", "Map_Large_2", "Map_Large_3", "Map_Small_2"}) {
        auto hero = NewHero();
        hero->currentMapData = drawing;
        Enter(hero);
        float panels = Map().mapUI->PanelsEnd();
        for (auto* tile : Map().currentMap->UnlockedTiles(nullptr)) {
            float height = Camera::Main()->ToScreen(tile->GetTransform().Position()).y;
            EXPECT_GT(height, 220) << drawing << tile->GetObject().name;
            // Only occupied tiles have to keep 50 clear of the panels. An empty one may lie
            // higher.
            EXPECT_TRUE(!tile->isOcupated || height < panels - 50) << drawing << tile->GetObject().name;
        }
    }
}

// A clumsy finger: drags, taps on two things, taps while the hero walks.
TEST_F(MapTest, KnowsTapsFromDragsAndWalksOneWayAtATime) {
    ClearEncounters();
    Run(4);
    auto camera = [] { return Map().mapCamera->GetTransform().Position(); };
    auto before = camera();
    // Begins and ends on a tile, yet must count as a drag: the camera moves and the hero stays.
    Drag("Tiles/3", "Tiles/1", 0.3f);
    Run(0.2f);
    EXPECT_EQ(HeroAt(), "start");
    EXPECT_NE(camera(), before);
    Tap("Hud/Safe/Center");
    Run(1);
    EXPECT_NEAR(camera().z, before.z, 0.01f);
    Tap("Tiles/3");
    Run(0.2f);
    // Comes while the hero is still walking, so it must be ignored: he ends on 3, not on 2.
    Tap("Tiles/2");
    Run(3);
    EXPECT_EQ(HeroAt(), "3");
    EXPECT_EQ(Record().playerTileIndex, Tile("3").Index());

    // Measures on the game's clock, from before the first tap until input is free again.
    auto secondsTo = [&](const std::string& tile, int taps) {
        double began = Clock::time;
        for (; taps > 0; taps--) Tap("Tiles/" + tile);
        while (Map().BlockInput) Run(0.02f);
        return Clock::time - began;
    };
    // The way back to the start is as long as the way to 3, so both should take the same time. The
    // second tap on 3 must neither restart the walk nor hurry it.
    double calmly = secondsTo("start", 1);
    EXPECT_NEAR(secondsTo("3", 2), calmly, 0.1);
}

// Whoever taps an answer once too often doesn't walk off to what lay behind it.
TEST_F(MapTest, KeepsTheHeroWhereHeIsWhenAnAnswerIsTappedOnAndOn) {
    ClearEncounters();
    Run(4);
    EventRun::OpenEvent(*AssetDataManager::Instance()->GetMapEvent("CupTired"));
    Run(1);
    vec2 way = Camera::Main()->ToScreen(Tile("1").GetTransform().Position());
    // Lays the answer exactly over tile 1, so that one spot on the screen is first a button and
    // then a tile.
    Find("Decisions/DecisionHoney").GetTransform().SetPosition(vec3(way, 0));
    Tap("Decisions/DecisionHoney");
    while (PopupManager::Instance()->ArePopupsOpen() || PopupManager::Instance()->IsAnyPopupBeingClosed()) Run(0.02f);
    // Comes right after the popup has closed and must be swallowed. The same tap a second later
    // counts again, so the map is not blocked for good.
    Tap("Tiles/1");
    Run(1);
    EXPECT_EQ(HeroAt(), "start");
    Tap("Tiles/1");
    Run(1);
    EXPECT_EQ(HeroAt(), "1");
}

} // namespace
