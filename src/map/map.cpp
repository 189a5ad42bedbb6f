/*
 * Sets up the map and keeps track of the tile the hero stands on. Start calls MakeMap first,
 * because the later steps rely on the map, the hero's tile and his figure. MakeMap instantiates
 * and fills the map, saves, finds the hero's tile from the record and places his figure on it.
 * Panels and camera are each served only if present, and GoOn then takes up what the run left
 * open.
 */
#include "map/map.h"

#include "app/popup_manager.h"
#include "app/rect_transform_target_handler.h"
#include "app/scene_transition_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "engine/ui/layout.h"
#include "map/map_camera.h"
#include "map/map_scenery.h"
#include "map/map_tile_view.h"
#include "map/map_ui.h"
#include "map/player_map_character_view.h"
#include "map/progress_map_bar.h"
#include "run/owed_choices.h"

REFLECTION_TYPE(Map, Component, mapUI, mapCamera, mapParent, defaultHero, resourceOriginalPointRT, BlockInput)

void Map::Start() {
    MakeMap();
    PropagateInitialMapTiles();
    if (mapUI) {
        ShowProgress();
        StartTask(GoOn());
    }
    if (mapCamera) {
        mapCamera->OnChangeCameraModeAnimation.Add(this, &Map::OnCameraChangeMode);
        // The figure is there because MakeMap spawns it under the same condition, a camera.
        mapCamera->SetupCamera(playerMapCharacterView->GetObject(), mapUI.Get());
        ShowWayOut();
    }
    GameEventSystem.Dispatch(EnterMapEvent());
    if (mapUI && ProgressMapBar::HasToAnimate) mapUI->mapBar->Animate();
}

Task<> Map::GoOn() {
    auto& game = Game();
    if (Hero().baseStats.CurrentHP <= 0) game.SavePlayerState(); // asks again whether the hero gets up
    OfferFloorCurse();
    co_await OwedChoices::Ask(OwedChoices::When::OnMap);
    // The wait above may outlast the run or the hero, so both are checked again before the map
    // goes on.
    if (!game.CurrentPlayerState() || Hero().baseStats.CurrentHP <= 0) co_return;
    // A hero who is done with this floor climbs on, and no earlier dialog is reopened.
    if (HasLeftFloor()) ClimbOn();
    else CheckForLastOpenedPopup();
}

// How far the run has come. A climb has no end to count towards, and the tutorial is a single map.
void Map::ShowProgress() {
    auto& game = Game();
    auto kind = Hero().Rules().kind;
    bool counts = kind != RunKind::Tower && kind != RunKind::Tutorial;
    auto& bar = mapUI->mapBar->GetObject();
    bar.SetActive(counts);
    LayoutGroup::Rebuild(*bar.Parent()); // the hero's marker is about to move along it
    if (counts) mapUI->mapBar->Setup(game.CurrentZoneDefinition(), game.CurrentPlayerState());
}

// What the data no longer knows must not end a run: it goes on at the start of another map.
static TemplateRef FindTemplate(const ZoneDefinition& zone, PlayerStateData& record) {
    try {
        return zone.GetMap(record.currentMapData)->mapTemplate;
    } catch (const std::exception& unknown) {
        Log::Error(unknown.what());
    }
    // All this belonged to the unknown map. Without tile data Fill generates the new one, and with
    // -1 as index MakeMap falls back on its starting tile.
    record.mapData = {};
    record.completedTile.clear();
    record.playerTileIndex = -1;
    record.currentMapData = Map::GetMapDefinition(zone, record.mapLevel, record.completedMaps);
    // Outside the try: if this map can't be found either, the exception reaches the caller.
    return zone.GetMap(record.currentMapData)->mapTemplate;
}

void Map::MakeMap() {
    auto& game = Game();
    auto& record = Record();
    auto& zone = CurrentZone();
    auto* object = FindTemplate(zone, record).Instantiate(mapParent.Get());
    currentMap = object->Get<GeneratedMap>();
    currentMap->Fill();
    if (mapCamera && zone.mapPlace)
        if (auto* scenery = object->Get<MapScenery>()) scenery->Show(*currentMap, *zone.mapPlace);
    if (mapCamera && zone.zoneWeatherTemplate) zone.zoneWeatherTemplate.Instantiate(mapParent.Get());
    game.saveManager->SaveGameState();
    // Raised before the tiles are initialised and the hero's tile is looked up, so listeners can
    // count on currentMap but not yet on currentPlayerTile.
    OnCurrentMapUpdated.Raise();

    auto& tiles = currentMap->AllMapTiles();
    for (auto* tile : tiles) {
        tile->Init();
        tile->OnTileCleared.Add(this, &Map::OnTileClearedHandler);
        if (record.playerTileIndex == tile->Index()) currentPlayerTile = tile;
    }
    // On a fresh map, or when the recorded index fits no tile. Awake has made sure that there is a
    // start.
    if (!currentPlayerTile) currentPlayerTile = currentMap->startingTile;
    if (mapCamera) SpawnAndPositionPlayerInMap();
}

void Map::SpawnAndPositionPlayerInMap() {
    auto hero = CurrentZone().playerMapCharacterViewTemplate;
    if (!hero) hero = defaultHero;
    playerMapCharacterView = hero.Instantiate<PlayerMapCharacterView>(mapParent.Get());
    playerMapCharacterView->LoadView(Record().Class, Hero().PlayerDeravSkinSelection);
    PutHeroOnTile();
}

void Map::PutHeroOnTile() {
    // Without a camera there is no figure, and the hero's place is kept in currentPlayerTile
    // alone.
    if (!currentPlayerTile->view || !playerMapCharacterView) return;
    auto type = currentPlayerTile->type;
    currentPlayerTile->view->SetTilePlayerTile(&playerMapCharacterView->GetObject(), type != MapTileType::NONE);
    // On an empty tile or at a resource nobody waits, so he isn't turned.
    if (type != MapTileType::NONE && type != MapTileType::RESOURCE)
        playerMapCharacterView->LookAlong({1, 0, 0}); // at whoever waits there, always to his right
}

// The same event blocks input when the camera's change begins and frees it at the end.
void Map::OnCameraChangeMode(bool isTransitioning) { BlockInput = isTransitioning; }

bool Map::MapIsReady() const {
    auto* popups = PopupManager::Instance();
    // Where there is no popup manager, nothing can be open and the map counts as ready.
    return !popups || !popups->ArePopupsOpen();
}
// Null until MakeMap has settled on a tile, so callers have to check.
SeedSubSystem* Map::TileSeeds() const { return currentPlayerTile ? &currentPlayerTile->SeedSubSystem() : nullptr; }

void Map::ClearCurrentTile() { currentPlayerTile->ClearTile(); }
