#include "overworld/overworld_manager.h"

#include "city/ui_bottom_menu_bar.h"
#include "core/game_manager.h"
#include "overworld/overworld_difficulty_ui.h"
#include "overworld/overworld_map.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection_camera_controller.h"
#include "overworld/zone_selection_view.h"

REFLECTION_TYPE(OverworldManager, Component, storyMap, towerMap, mapParent, uiBottomMenuBar,
                zoneSelectionCameraController, zoneSelectionView, difficulty)

void OverworldManager::Start() {
    auto& hero = Game().CurrentPlayerState();
    auto& map = hero && hero->isChampion ? towerMap : storyMap;
    currentMapInstance = map.Instantiate(mapParent.Get())->Get<OverworldMap>();
    for (auto& area : currentMapInstance->Areas()) {
        auto& group = *area->zoneGroup;
        uiBottomMenuBar->CreateNewFeatureButton(group.zoneIcon, group.zoneGroupNameLocalizedString,
                                                !group.IsUnlocked());
    }
    currentMapInstance->Setup(*uiBottomMenuBar, *zoneSelectionCameraController, *zoneSelectionView);
}
