// The run between two fights: the hero walks over a map, from what waits on one tile to the next, until the
// key is found and a door opens.
//
// All that happens is in the run's record a moment later, so that it goes on there after whatever ended it. The
// rules need no pictures: where camera and panels are missing, the same map is played without them.
#pragma once

#include "core/item_records.h"
#include "core/live_scene.h"
#include "engine/scenes.h"
#include "map/generated_map.h"

class BasePopUp;
class MapCamera;
class MapUI;
class OptionPopup;
class PlayerMapCharacterView;
class ProgressMapBar;
class RectTransformTargetHandler;
struct ResourceRequirement;

class Map : public Component, public Single<Map>, public LiveScene {
public:
    REFLECTED_TYPE(Map)
    Map() : LiveScene(Kind::Map) {}

    Event<> OnCurrentMapUpdated; // it is there
    Event<> OnPreOpenDoor;       // the hero stands at a door that will open
    Event<> OnOpenDoor;          // and has gone through

    Ref<GeneratedMap> currentMap;
    Ref<MapTile> currentPlayerTile; // where the hero stands, or is walking to
    Ref<MapUI> mapUI;
    Ref<MapCamera> mapCamera;
    bool BlockInput = false;
    std::vector<NecronomiconCapturedSoulData> ChosenCapturedSouls;

    bool MapIsReady() const; // no dialog is open
    SeedSubSystem* TileSeeds() const override;

    void OnTap(vec2 position);
    void MoveTo(MapTile& target);
    void CheckEventOnCurrentNode(MapTile& tile); // the hero has arrived there, or looks again at what is there
    void ClearCurrentTile();                     // the caller saves
    void StartBattle();                          // of the encounter that the game manager holds

    static void GoToMap(int mapLevel); // of this land; saves

    // After the current one, once the run's level was raised.
    static std::string GetNextMap();
    static std::string GetMapDefinition(const ZoneDefinition& zone, int mapLevel,
                                        const std::vector<std::string>& completedMaps);

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override;
    void Update() override;

private:
    void MakeMap();
    Task<> GoOn(); // with what the run still owes, and what was open
    void ShowProgress();
    void SpawnAndPositionPlayerInMap();
    void PutHeroOnTile();
    void OnCameraChangeMode(bool isTransitioning);

    void CheckForLastOpenedPopup();
    bool ReopenTile(const LastPopupOpened& resume);
    void OpenEventAfterBattle();

    // ---- Walking

    Task<> GoToTile(std::vector<MapTileConnection> path);
    Task<> Walk(const MapTileConnection& connection);
    void PropagateInitialMapTiles();
    using Tiles = std::shared_ptr<std::vector<MapTile*>>;
    Task<> PropagateReachable(MapTile* tile, Tiles checkedTiles); // lights up what lies behind it, in waves
    void OnTileClearedHandler(MapTile* tile);
    bool ShowWayOut(); // brings the door into view once nothing else is left to do

    // ---- Arriving

    void OpenTile(MapTile& tile);
    void AfterOpening(OptionPopup& popup);
    void GatherResource(MapTile& tile);
    void GivingResourcesAnimation(const ResourceRequirement& resource);
    void OnOptionEnded();
    Task<> BattleTransition();
    Task<> TryDoor(Ref<DoorMapTile> door);
    void OnDoorOpened();
    void OfferFloorCurse();
    bool HasLeftFloor() const;
    void ClimbOn();
    Task<> ReachTheTop();

    Ref<Object> mapParent;
    TemplateRef defaultHero; // for zones that don't say
    Ref<PlayerMapCharacterView> playerMapCharacterView;
    Ref<RectTransformTargetHandler> resourceOriginalPointRT; // on the screen, over the hero: from there gains fly
    TaskHandle travelingRoutine;
    bool isTouched = false; // by a finger that came down on the map
    bool isTap = false;     // as long as it doesn't move; else it only moves the map
    vec2 tapPos{0}, startTapPos{0};
};
