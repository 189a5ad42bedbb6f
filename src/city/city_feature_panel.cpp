/*
 * Opens and closes the panel of a building through animator triggers, and lets the UI on it adjust
 * the city's gold, resources and frame through two events. The flags change before the events are
 * raised, and a panel that slides out stays active until its clip reports the end.
 */
#include "city/city_feature_panel.h"

#include "city/city_manager.h"
#include "city/city_ui.h"
#include "core/game_manager.h"
#include "engine/motion/animator.h"

REFLECTION_TYPE(CityFeaturePanel, Component)
REFLECTION(CityFeatureUI, Component, showsGold, showsResources, fillsScreen)

void CityFeaturePanel::Awake() { animator = Get<Animator>(); }

void CityFeaturePanel::Open() {
    if (focused) return;
    focused = showing = true;
    GetObject().SetAsLast(); // over the one that leaves, with its hero or arrows
    GetObject().SetActive(true);
    // Clears a Hide that has not been consumed yet, so that it cannot play after this Show.
    animator->ResetTrigger("Hide");
    animator->SetTrigger("Show");
    OnOpenedFeaturePanel.Raise();
}

void CityFeaturePanel::ClosePanel(bool forced) {
    focused = showing = false;
    if (animator && GetObject().IsActive() && !left) {
        animator->ResetTrigger("Show");
        animator->SetTrigger("Hide");
    }
    OnClosedFeaturePanel.Raise(forced);
}

void CityFeaturePanel::Leave() {
    // Set before Close, since both the hide clip and the handler that puts the city's UI back
    // depend on it.
    left = true;
    Close();
}

void CityFeaturePanel::OnTransitionAnimEnded() {
    // A panel reopened while it was still sliding out is focused again and must stay active.
    if (!focused) GetObject().SetActive(false);
}

void CityFeatureUI::Awake() {
    cityFeaturePanel = GetObject().GetInParents<CityFeaturePanel>();
    cityFeaturePanel->OnOpenedFeaturePanel.Add(this, &CityFeatureUI::OnPanelOpenedHandler);
    cityFeaturePanel->OnClosedFeaturePanel.Add(this, &CityFeatureUI::OnPanelCloseHandler);
}

void CityFeatureUI::OnPanelOpenedHandler() {
    auto& ui = CityManager::Instance()->UI();
    if (showsGold) ui.ActiveGoldView(true);
    if (showsResources) ui.ActiveResourcesView(true);
    if (fillsScreen) ui.ActiveFrame(false);
}

void CityFeatureUI::OnPanelCloseHandler(bool) {
    if (cityFeaturePanel->Left()) return;
    auto& ui = CityManager::Instance()->UI();
    if (showsGold) ui.ActiveGoldView(false);
    if (showsResources) ui.ActiveResourcesView(false);
    if (fillsScreen) ui.ActiveFrame(true);
}

GameEventSystem& CityFeatureUI::PersistentBus() { return Game().persistentEventSystem; }
