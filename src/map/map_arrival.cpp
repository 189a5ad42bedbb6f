// What happens where the hero arrives: a dialog, wood to gather, the key, a door; and which map comes next.
#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "app/rect_transform_target_handler.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/resources_manager.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "events/map_event_asset.h"
#include "map/map.h"
#include "map/map_camera.h"
#include "map/map_tile_view.h"
#include "map/map_ui.h"
#include "map/option_popup.h"
#include "map/player_map_character_view.h"
#include "map/progress_map_bar.h"
#include "perks/powerups/power_up.h"
#include "services/crash_report_context.h"

// Runs when GoToTile has brought the hero here, and again when OnTap hits the tile he stands on.
// The checks do not exclude each other: after the dialog or the gathering, the same tile is still
// looked at for the key and for a door.
void Map::CheckEventOnCurrentNode(MapTile& tile) {
    if (!tile.CheckEvent().empty()) OpenTile(tile);
    if (tile.type == MapTileType::RESOURCE) GatherResource(tile);
    // hasKey keeps this to one time: whoever holds a key already passes the tile without a change.
    // The key is saved before it is shown as grabbed.
    if (&tile == currentMap->keyMapTile && !Hero().hasKey) {
        Hero().hasKey = true;
        Game().SavePlayerState();
        currentMap->keyMapTile->GrabKey();
        for (auto* each : currentMap->AllMapTiles())
            if (each->view) each->view->ShowGlow();
    }
    auto& doors = currentMap->doorMapTiles;
    if (auto door = std::find(doors.begin(), doors.end(), &tile); door != doors.end()) StartTask(TryDoor(*door));
}

static std::shared_ptr<EncounterData> EncounterOn(MapTile& tile, bool isBoss) {
    return std::make_shared<EncounterData>(tile.currentEnemy, tile.BattleEnviroment(), false, isBoss, tile.Seed());
}

// Opens the dialog that CheckEvent names and fills it by the tile's type; a tile of another type
// gets the dialog with no event or enemies. Popups still open are closed first.
void Map::OpenTile(MapTile& tile) {
    if (!mapUI) return;
    PopupManager::Instance()->CloseAllPopups(true);
    if (!Object::HasTemplate("Popups/" + tile.CheckEvent())) { // of another version of the game
        Log::Error("there is no dialog " + tile.CheckEvent());
        // The tile is emptied and the visit ended as if a choice had been made, so an unknown
        // dialog cannot hold up the run: the hero is placed, the state saved and the way out
        // shown.
        tile.ClearTile();
        return OnOptionEnded();
    }
    auto* popup = mapUI->OpenPopup(tile.CheckEvent());
    if (tile.type == MapTileType::EVENT) {
        Hero().EventTilesEncountered++;
        CrashReportContext::TrackActionOpenEvent(tile.currentEvent->name, "Checking Current Node");
        popup->SetupMapEvent(tile.currentEvent);
    } else if (tile.type == MapTileType::ENCOUNTER) {
        // The false says that no event began this fight; ReopenTile passes IsByEvent in the same
        // place.
        popup->SetupEnemy(EncounterOn(tile, currentMap->BossMap), false);
        std::vector<std::string> names;
        for (auto& enemy : tile.currentEnemy) names.push_back(enemy->enemyName);
        CrashReportContext::TrackActionOpenEncounter(names, "Checking Current Node");
    }
    AfterOpening(*popup);
}

// The last step for OpenTile and ReopenTile alike, so a resumed dialog gets the same options and
// powerups as a fresh one. It needs the popup to be filled already, since filling it may be what
// makes it close.
void Map::AfterOpening(OptionPopup& popup) {
    // No listener has been added for this popup yet, so its end is handled by a direct call.
    if (popup.IsClosing()) return OnOptionEnded(); // there was nothing to decide
    popup.Setup(*currentPlayerTile);
    // Powerups come after Setup, as they work on options that it has prepared.
    for (auto& powerUp : Hero().baseStats.GetAllMapPowerUps())
        powerUp->OnMapEventOptionSetup(popup, *currentPlayerTile);
    mapUI->OnOptionEnded.Remove(this, &Map::OnOptionEnded); // of a dialog that was left for later
    mapUI->OnOptionEnded.Add(this, &Map::OnOptionEnded);
}

// Takes itself off the event first, so it answers once for each dialog. OpenTile and AfterOpening
// also call it directly when no dialog stays open.
void Map::OnOptionEnded() {
    if (mapUI) mapUI->OnOptionEnded.Remove(this, &Map::OnOptionEnded);
    PutHeroOnTile();
    Game().SavePlayerState();
    ShowWayOut();
}

void Map::GatherResource(MapTile& tile) {
    // Type and amount are copied out before ClearTile empties the tile they come from.
    ResourceRequirement found{Game().resourcesManager->GetResources(tile.resourceData->resourceType),
                              tile.resourceData->amount};
    // Must come before AddResources, because the event reports the amount owned so far. With 12
    // owned and 5 found it sends From 12 and Count 5, and only then does the store grow to 17.
    GivingResourcesAnimation(found);
    tile.ClearTile(); // before it is saved: what was taken is gone
    PutHeroOnTile();
    Hero().AddResources({found}, 0, 0, false);
}

// Puts the starting point on the hero's figure and leaves the rest to the listeners of the event.
// Without a figure nothing is shown, but GatherResource still adds what was found.
void Map::GivingResourcesAnimation(const ResourceRequirement& found) {
    if (!playerMapCharacterView) return;
    resourceOriginalPointRT->Setup(&playerMapCharacterView->GetObject());
    GameEventSystem.Dispatch(OnResourcesAddedUIEvent{.Resource = found.resourceDefinition.get(),
                                                     .From = found.resourceDefinition->PlayerStateAmount(),
                                                     .Count = found.quantity,
                                                     .StartPosRT = &resourceOriginalPointRT->GetObject()});
}

// ---- into a battle

void Map::StartBattle() {
    // Input is blocked before the transition, so no tap can send the hero off while the camera
    // dives.
    BlockInput = true;
    if (mapUI) mapUI->EnableButtons(false);
    if (mapCamera) StartTask(BattleTransition());
    else Game().StartBattle();
}

Task<> Map::BattleTransition() {
    mapCamera->BattleAnimation();
    co_await Seconds(0.3f);
    AudioSystem::TriggerEvent("OnMapBattle");
    co_await Seconds(0.9f);
    Game().StartBattle();
}

// ---- through a door

Task<> Map::TryDoor(Ref<DoorMapTile> door) {
    // OpenDoor is awaited for a locked door too; its answer alone decides whether the map is left.
    // CanOpen only chooses between preparing to leave and pointing out the missing key.
    if (door->CanOpen()) {
        Game().SavePlayerState();
        if (auto* popups = PopupManager::Instance()) popups->CloseAllPopups(true);
        BlockInput = true;
        if (mapUI) mapUI->EnableButtons(false);
        OnPreOpenDoor.Raise();
    } else if (mapUI) mapUI->FeedbackMissingKey();
    bool opened = co_await door->OpenDoor();
    if (opened) OnDoorOpened();
}

// The tower is asked about first, so a tower map climbs on even if it is marked as a boss map.
// Elsewhere a boss map ends the run, and any other leads one level up.
void Map::OnDoorOpened() {
    Record().LeaveMap();
    if (currentMap->isTower) ClimbOn();
    else if (currentMap->BossMap) Game().FinishRun(true);
    else GoToMap(Record().mapLevel + 1);
    // Raised after the branches above, so following GoToMap the listeners find the record already
    // on the next level.
    GameEventSystem.Dispatch(OnMapCompleted());
    OnOpenDoor.Raise();
}

void Map::GoToMap(int mapLevel) {
    auto& game = Game();
    auto& record = Record();
    // Compared before the record is overwritten: going from level 2 to 3 animates the bar,
    // entering level 2 again does not.
    ProgressMapBar::HasToAnimate = mapLevel > record.mapLevel;
    record.mapLevel = mapLevel;
    // GetNextMap relies on this order. It reads the new mapLevel, while currentMapData still names
    // the map being left, which it puts on the played list.
    record.currentMapData = GetNextMap();
    game.SavePlayerState();
    if (game.sceneTrantitionManager) game.sceneTrantitionManager->ChangeScene(Scene::MapV2);
}

using Maps = std::vector<Shared<GeneratedMapData>>;
static std::string Draw(int level, const Maps& maps) {
    return MapSeededSystem::Instance()->GetRandomMapData(level, maps)->name;
}

// Takes the list by value, so the zone's own lists stay whole.
static Maps Without(Maps maps, const std::vector<std::string>& names) {
    std::erase_if(maps, [&](auto& map) { return std::find(names.begin(), names.end(), map->name) != names.end(); });
    return maps;
}

static Maps AllMaps(const ZoneDefinition& zone) {
    auto maps = zone.smallMaps;
    maps.insert(maps.end(), zone.largeMaps.begin(), zone.largeMaps.end());
    return maps;
}

// Levels count from 0: with four definitions, levels 0 to 3 draw a map of the size they ask for,
// and 4 or more draw a boss map. Completed maps are left out as long as others remain.
std::string Map::GetMapDefinition(const ZoneDefinition& zone, int mapLevel,
                                  const std::vector<std::string>& completedMaps) {
    if (mapLevel >= int(zone.mapDefinitions.size())) return Draw(mapLevel, zone.bossMaps);
    auto& ofThisSize =
        zone.mapDefinitions[size_t(mapLevel)]->mapSize == MapSizeType::Large ? zone.largeMaps : zone.smallMaps;
    auto maps = Without(ofThisSize, completedMaps);
    // No new map of this size is left, so one of the other size will do.
    if (maps.empty()) maps = Without(AllMaps(zone), completedMaps);
    // Everything was completed, so repeats are allowed, except the last one. After A, B and C the
    // draw is between A and B.
    if (maps.empty() && !completedMaps.empty()) maps = Without(AllMaps(zone), {completedMaps.back()});
    return Draw(mapLevel, maps.empty() ? AllMaps(zone) : maps);
}

std::string Map::GetNextMap() {
    auto& record = Record();
    auto& zone = CurrentZone();
    auto maps = AllMaps(zone);
    auto& played = record.completedMaps;
    // Asked before the played list is touched, so a boss level leaves that list as it is.
    if (record.mapLevel >= int(zone.mapDefinitions.size())) return Draw(record.mapLevel, zone.bossMaps);
    // A single map has to repeat, and there is nothing to remember about it.
    if (maps.size() == 1) {
        played.clear();
        return maps[0]->name;
    }
    // True while an unplayed map remains once the current one is counted. With four maps and two
    // played, 2 + 1 < 4 leaves one to draw; with three played, 4 < 4 fails and the list starts
    // over.
    if (played.size() + 1 < maps.size()) {
        played.push_back(record.currentMapData);
        return GetMapDefinition(zone, record.mapLevel, played);
    }
    // The new round begins with the map just left, so it does not come twice in a row. The size a
    // level asks for is not considered in this draw.
    played = {record.currentMapData};
    return Draw(record.mapLevel, Without(maps, played));
}
