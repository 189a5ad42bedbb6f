// The scene in which the player chooses where the hero sets out to: the lands of the story or, for a
// champion, the tower.
#pragma once

#include "engine/scenes.h"

class OverworldDifficultyUI;
class OverworldMap;
class UIBottomMenuBar;
class ZoneSelectionCameraController;
class ZoneSelectionView;

class OverworldManager : public Component, public Single<OverworldManager> {
public:
    REFLECTED_TYPE(OverworldManager)

    Ref<OverworldMap> currentMapInstance;
    Ref<OverworldDifficultyUI> difficulty; // the row of the land's times of day

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override;

private:
    TemplateRef storyMap, towerMap;
    Ref<Object> mapParent;
    Ref<UIBottomMenuBar> uiBottomMenuBar;
    Ref<ZoneSelectionCameraController> zoneSelectionCameraController;
    Ref<ZoneSelectionView> zoneSelectionView;
};
