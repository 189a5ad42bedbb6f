// Choosing where a run goes: brings map, bar and camera together, and lets the hero set out.
#pragma once

#include "core/player_state_data.h"
#include "engine/definition.h"
#include "engine/object.h"

class BoxCollider;
class UIBottomMenuBar;
class ZoneArea;
class ZoneDefinition;
class ZoneSelectionCameraController;
class ZoneSelectionView;

class ZoneSelection : public Component {
public:
    REFLECTED_TYPE(ZoneSelection)

    void Setup(const std::vector<Ref<ZoneArea>>& areas, UIBottomMenuBar& bottomMenuBar,
               ZoneSelectionCameraController& camera, ZoneSelectionView& selectionView);

    static void StartZoneWithPlayer(const Shared<ZoneDefinition>& zoneDefinition, HeroRecord hero);

private:
    void OnBottomUIButtonSelected(int index);
    void OnStartGameClickedHandler(Shared<ZoneDefinition> zone);

    std::vector<Ref<ZoneArea>> allAreas;
    Ref<ZoneSelectionCameraController> zoneCamera;
    Ref<BoxCollider> bounds; // that the camera stays in
};
