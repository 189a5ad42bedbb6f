/*
 * Joins the story map's areas, bottom bar, camera and panel, and starts runs from them. Setup
 * hands out their data and subscribes to the panel and the bar. From then on a bar button moves
 * the camera or picks a zone, and the panel's start click passes its zone and the current hero to
 * StartZoneWithPlayer.
 */
#include "overworld/zone_selection.h"

#include "city/ui_bottom_menu_bar.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "engine/rays.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection_camera_controller.h"
#include "overworld/zone_selection_view.h"
#include "run/run.h"
#include "run/tutorial_run.h"
#include "tutorials/tutorial_manager.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(ZoneSelection, Component, bounds)

void ZoneSelection::Setup(const std::vector<Ref<ZoneArea>>& areas, UIBottomMenuBar& bottomMenuBar,
                          ZoneSelectionCameraController& camera, ZoneSelectionView& view) {
    allAreas = areas;
    zoneCamera = &camera;
    camera.Setup(*bounds);
    TutorialManager::Introduce(TutorialType::ZoneSelection_Tutorial);
    std::vector<Shared<ZoneGroupDefinition>> groups;
    for (auto& area : areas) groups.push_back(area->zoneGroup);
    view.Setup(groups);
    view.OnStartGameClicked.Add(this, &ZoneSelection::OnStartGameClickedHandler);
    bottomMenuBar.OnButtonSelected.Add(this, &ZoneSelection::OnBottomUIButtonSelected);
}

void ZoneSelection::OnBottomUIButtonSelected(int index) {
    // index counts in the order of the areas given to Setup; at() throws for one beyond them.
    auto& area = *allAreas.at(size_t(index));
    SelectZoneButton* latest = nullptr; // "Set off" leads to the land on the screen
    for (auto& button : area.ZoneLevel) {
        if (button->isSelected()) return zoneCamera->LerpToTarget(button->GetObject());
        // Later buttons overwrite earlier ones: with the first two of three unlocked and none
        // selected, the second is tapped. A selected one returns before that.
        if (button->Unlocked()) latest = button.Get();
    }
    if (latest) latest->ForceMouseDown();
    else zoneCamera->LerpToTarget(*area.centerZoneTransform);
}

void ZoneSelection::OnStartGameClickedHandler(Shared<ZoneDefinition> zone) {
    StartZoneWithPlayer(zone, Game().CurrentPlayerState());
}

void ZoneSelection::StartZoneWithPlayer(const Shared<ZoneDefinition>& zoneDefinition, HeroRecord hero) {
    // Every zone but the tutorial's ends here with an ordinary run.
    if (zoneDefinition != ZoneManager::Instance()->TutorialZoneDefinition()) return Run::Start(hero, zoneDefinition);
    // Who is sent back to the first adventure is counted as well as who plays it.
    Game().persistentEventSystem.Dispatch(
        OnRunStartedEvent{{}, hero.get(), "Run", zoneDefinition->name, true, hero->mapLevel});
    StartTutorialRun(SEED_TO_LEARN_AGAIN);
    TutorialManager::Instance()->ResetFirstTutorials();
}
