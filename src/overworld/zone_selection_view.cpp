/*
 * Keeps the chosen zone and its button in step with the camera, the destination label and the
 * start button. Setup picks a zone and prepares the map's buttons; later taps come in through
 * SetSelectedZone. Start and back switch both buttons off before they raise their events, so that
 * a second tap finds them off.
 */
#include "overworld/zone_selection_view.h"

#include "app/scene_transition_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "overworld/select_zone_button.h"
#include "overworld/zone_selection_camera_controller.h"

REFLECTION_TYPE(ZoneSelectionView, Component, startGameBtn, backBtn, destination, zoneSelectionCamera)

void ZoneSelectionView::Start() {
    backBtn->OnClick.Add(this, &ZoneSelectionView::OnGoBackClickedHandler);
    startGameBtn->OnClick.Add(this, &ZoneSelectionView::OnStartGameClickedHandler);
}

void ZoneSelectionView::Setup(const std::vector<Shared<ZoneGroupDefinition>>& zones) {
    // The last unlocked zone in list order wins; without one, selectedZone stays as it was, empty
    // at first.
    for (auto& group : zones)
        for (auto& zone : group->zones)
            if (zone->IsUnlocked()) selectedZone = zone;
    for (auto* button : Scenes::FindAll<SelectZoneButton>(true)) {
        auto& zone = button->zoneDefinition;
        button->Setup(zone->IsUnlocked());
        button->SetActive(zone == selectedZone);
        button->OnZoneSelected.Add(this, &ZoneSelectionView::SetSelectedZone);
        if (zone != selectedZone) continue;
        // Called directly for the button that matches, as no tap has happened yet; this also fills
        // the label and selectedButton.
        SetSelectedZone(*zone, *button);
        zoneSelectionCamera->SetPosition(button->GetObject());
    }
    startGameBtn->SetInteractable(selectedZone != nullptr);
}

void ZoneSelectionView::SetSelectedZone(const ZoneDefinition& zone, SelectZoneButton& button) {
    if (zone.IsUnlocked()) {
        // The old button goes off before the new one goes on: tapped twice, the same button ends
        // up active.
        if (selectedButton) selectedButton->SetActive(false);
        selectedButton = &button;
        selectedZone = button.zoneDefinition;
        button.SetActive(true);
        RefreshCurrentZoneView();
        // The city is mostly gone by now.
        LiveScene::Tell(LiveScene::Kind::City, OnZoneSelectedEvent{{}, selectedZone.get()});
    }
    // A locked zone is only looked at; the choice stays with the earlier one.
    zoneSelectionCamera->LerpToTarget(button.GetObject());
}

void ZoneSelectionView::RefreshCurrentZoneView() {
    startGameBtn->SetInteractable(selectedZone->IsUnlocked());
    LocalizedLabel::Show(*destination, selectedZone->zoneTitle); // the map may have been moved elsewhere
    OnZoneViewRefreshed.Raise(selectedZone);
}

void ZoneSelectionView::DisableButtons() {
    backBtn->SetInteractable(false);
    startGameBtn->SetInteractable(false);
}

void ZoneSelectionView::OnGoBackClickedHandler() {
    DisableButtons();
    OnGoBackClicked.Raise();
    Game().sceneTrantitionManager->ChangeScene(Scene::City);
}

void ZoneSelectionView::OnStartGameClickedHandler() {
    DisableButtons();
    OnStartGameClicked.Raise(selectedZone);
}
