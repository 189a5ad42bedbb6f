// The panel below the story map: which zone is chosen, set off, or back to the city.
#pragma once

#include "engine/object.h"
#include "zones/zone_definition.h"

class Button;
class Label;
class SelectZoneButton;
class ZoneSelectionCameraController;

class ZoneSelectionView : public Component {
public:
    REFLECTED_TYPE(ZoneSelectionView)

    Event<Shared<ZoneDefinition>> OnStartGameClicked;
    Event<Shared<ZoneDefinition>> OnZoneViewRefreshed; // nobody listens yet
    Event<> OnGoBackClicked;                           // nobody listens yet

    void Setup(const std::vector<Shared<ZoneGroupDefinition>>& zones);
    const Shared<ZoneDefinition>& SelectedZone() const { return selectedZone; } // none while nothing is open

protected:
    void Start() override;

private:
    void SetSelectedZone(const ZoneDefinition& zone, SelectZoneButton& button);
    void RefreshCurrentZoneView();
    void OnGoBackClickedHandler();
    void OnStartGameClickedHandler();
    void DisableButtons();

    Ref<Button> startGameBtn, backBtn;
    Ref<Label> destination;
    Ref<ZoneSelectionCameraController> zoneSelectionCamera;
    Shared<ZoneDefinition> selectedZone;
    Ref<SelectZoneButton> selectedButton;
};
