/*
 * Keeps the menu bar and the row of zones in step with the land under the camera. Setup has to
 * come before ChangeArea, which uses the bar stored there and takes an area's index for its tab's
 * index too.
 */
#include "overworld/overworld_map.h"

#include "city/ui_bottom_menu_bar.h"
#include "engine/motion/tween.h"
#include "overworld/overworld_difficulty_ui.h"
#include "overworld/overworld_manager.h"
#include "overworld/zone_area.h"
#include "overworld/zone_selection.h"

REFLECTION_TYPE(OverworldMap, Component, zoneSelection, areas)

void OverworldMap::Setup(UIBottomMenuBar& bar, ZoneSelectionCameraController& camera, ZoneSelectionView& view) {
    uiBottomMenuBar = &bar;
    zoneSelection->Setup(areas, bar, camera, view);
    for (auto& area : areas) area->SetActive(area->isUnlocked());
}

void OverworldMap::ChangeArea(int area) {
    // The new index is stored and the old one compared: -1 to 0 goes on, 0 to 0 returns, so
    // repeated calls don't restart the row's movement.
    if (std::exchange(currentAreaSelected, area) == area) return;
    auto& chosen = *uiBottomMenuBar->AllMenuButtons().at(size_t(area));
    uiBottomMenuBar->ShowSelected(chosen);

    auto& row = *OverworldManager::Instance()->difficulty;
    row.Setup(areas.at(size_t(area))->ZoneLevel);
    MoveRowFrom(chosen.GetObject(), row);
}

void OverworldMap::MoveRowFrom(Object& barButton, OverworldDifficultyUI& row) {
    constexpr float duration = 0.3f;
    Tween::CompleteAll(row.GetObject());
    Tween::Scale(row, 1, duration).From(0);
    Tween::MoveLocal(row, vec3(0, 300, 0), duration).From(barButton.GetTransform().LocalPosition()).Ease(Ease::OutSine);
}
