// The lands of the story, or the difficulties of the tower, as they lie one behind the other.
#pragma once

#include "engine/object.h"

class OverworldDifficultyUI;
class UIBottomMenuBar;
class ZoneArea;
class ZoneSelection;
class ZoneSelectionCameraController;
class ZoneSelectionView;

class OverworldMap : public Component {
public:
    REFLECTED_TYPE(OverworldMap)

    const std::vector<Ref<ZoneArea>>& Areas() const { return areas; }
    void Setup(UIBottomMenuBar& bar, ZoneSelectionCameraController& camera, ZoneSelectionView& view);
    void ChangeArea(int area); // that the camera flies over

private:
    void MoveRowFrom(Object& barButton, OverworldDifficultyUI& row);

    Ref<ZoneSelection> zoneSelection;
    std::vector<Ref<ZoneArea>> areas; // the nearest first
    int currentAreaSelected = -1;     // none yet
    Ref<UIBottomMenuBar> uiBottomMenuBar;
};
