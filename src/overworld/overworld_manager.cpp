/*
 * Creates the map that suits the hero and a tab for each of its areas. The tabs are made in the
 * order of Areas() and before the map's Setup, because the map later finds a tab by its area's
 * index.
 */
#include "overworld/overworld_manager.h"

#include "city/ui_bottom_menu_bar.h"
#include "core/game_manager.h"
#include "overworld/overworld_difficulty_ui.h"
#include "overworld/overworld_map.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection_camera_controller.h"
#include "overworld/zone_selection_view.h"

REFLECTION_TYPE(OverworldManager, Component, storyMap, towerMap, mapParent, uiBottomMenuBar,
                zoneSelectionCameraController, zoneSelectionView, difficulty)

void OverworldManager::Start() {
    auto& hero = Game().CurrentPlayerState();
    // Without a current hero the story map is taken.
    auto& map = hero && hero->isChampion ? towerMap : storyMap;
    currentMapInstance = map.Instantiate<OverworldMap>(mapParent.Get());
    for (auto& area : currentMapInstance->Areas()) {
        auto& group = *area->zoneGroup;
        auto& tab = uiBottomMenuBar->CreateNewFeatureButton(group.zoneIcon, group.zoneGroupNameLocalizedString,
                                                            !group.IsUnlocked());
        // The land's first zone speaks for the whole land, so a locked land needs at least one
        // zone.
        if (tab.Locked()) tab.lockedReason = area->ZoneLevel.front()->WhyLocked();
    }
    if (currentMapInstance->Areas().size() == 1)
        uiBottomMenuBar->GetObject().GetRect()->SetWidth(336); // a tab, no board
    currentMapInstance->Setup(*uiBottomMenuBar, *zoneSelectionCameraController, *zoneSelectionView);
}
