#include "overworld/zone_selection.h"

#include "app/audio_system.h"
#include "city/pet_scriptable.h"
#include "city/ui_bottom_menu_bar.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/game_state.h"
#include "core/seed_manager.h"
#include "engine/rays.h"
#include "map/map.h"
#include "map/zone_manager.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection_camera_controller.h"
#include "overworld/zone_selection_view.h"
#include "run/tutorial_run.h"
#include "services/game_analytics_manager.h"
#include "tutorials/tutorial_type.h"

REFLECTION_TYPE(ZoneSelection, Component, bounds)

void ZoneSelection::Setup(const std::vector<Ref<ZoneArea>>& areas, UIBottomMenuBar& bottomMenuBar,
                          ZoneSelectionCameraController& camera, ZoneSelectionView& view) {
    allAreas = areas;
    zoneCamera = &camera;
    camera.Setup(*bounds);
    Game().features.tutorialIsPossible.Raise(TutorialType::ZoneSelection_Tutorial);
    std::vector<Shared<ZoneGroupDefinition>> groups;
    for (auto& area : areas) groups.push_back(area->zoneGroup);
    view.Setup(groups);
    view.OnStartGameClicked.Add(this, &ZoneSelection::OnStartGameClickedHandler);
    bottomMenuBar.OnButtonSelected.Add(this, &ZoneSelection::OnBottomUIButtonSelected);
}

void ZoneSelection::OnBottomUIButtonSelected(int index) {
    auto& area = *allAreas.at(size_t(index));
    for (auto& button : area.ZoneLevel)
        if (button->isSelected()) return zoneCamera->LerpToTarget(button->GetObject());
    zoneCamera->LerpToTarget(*area.centerZoneTransform);
}

void ZoneSelection::OnStartGameClickedHandler(Shared<ZoneDefinition> zone) {
    StartZoneWithPlayer(zone, Game().CurrentPlayerState());
}

void ZoneSelection::StartZoneWithPlayer(const Shared<ZoneDefinition>& zoneDefinition, HeroRecord hero) {
    auto announce = [](const PlayerStateData& record, const std::string& kind, const std::string& place, int level) {
        Game().persistentEventSystem.Dispatch(OnRunStartedEvent{{}, &record, kind, place, true, level});
    };
    if (hero->isChampion) {
        Game().features.towerDifficultyChosen.Raise(*zoneDefinition);
        announce(*hero, "Tower", zoneDefinition->name, 0);
    } else announce(*hero, "Run", zoneDefinition->name, hero->mapLevel);

    if (zoneDefinition == ZoneManager::Instance()->TutorialZoneDefinition()) {
        hero = NewTutorialHero("123");
        Game().features.resetFirstTutorials.Raise();
        announce(*hero, "Run", hero->currentMapData, hero->mapLevel);
    }
    SeedManager::Instance()->StartNewRun(hero->GameSeed); // it decides the first map as well
    hero->currentMapData = Map::GetMapDefinition(*zoneDefinition, hero->mapLevel, {});
    hero->zoneLevel = zoneDefinition->name;
    StartGame(hero);
}

void ZoneSelection::StartGame(const HeroRecord& hero) {
    AudioSystem::TriggerButtonSFX();
    Game().ContinueGame(hero, true);
    GameAnalyticsManager::TriggerProgressionEvent("run_start", hero->zoneLevel, hero->mapLevel);
    GameAnalyticsManager::TriggerPlayerState(*hero, Game().CurrentGameState()->totalRuns);
    auto& pets = AssetDataManager::Instance()->AllPetsByItemID();
    for (auto& item : hero->Inventory)
        if (auto pet = pets.find(item.id); pet != pets.end())
            Game().persistentEventSystem.Dispatch(OnGameStartedWithPetEvent{{}, pet->second->id});
}
