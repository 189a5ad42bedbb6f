/*
 * Runs the panel with its two views, the stall and the gumball machine, of which one is up at a
 * time. SwitchTo slides them, moves the camera along and remembers the view in currentView, so
 * that Show can put away and bring back the same one around a roll. Tabs only choose which
 * containers of the stall are active. Refresh follows each change of state and also begins a new
 * day of videos.
 */
#include "store/store_ui.h"

#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/city_ui.h"
#include "city/resource_widget.h"
#include "core/resources_manager.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "services/game_ads_manager.h"
#include "store/gacha_machine.h"
#include "store/store_manager.h"

REFLECTION(StoreTab, void, storeItemTabGroup, tabButton, tabContainers)
REFLECTION_TYPE(StoreUI, CityFeatureUI, storeTabs, noMoreItemsInTabView, tokenOfDay, shopView, gachaView, gachaButton,
                gachaCoinWidget)

void StoreUI::Awake() {
    VisitedFeatureUI::Awake();
    for (auto& tab : storeTabs)
        tab.tabButton->OnClick.Add(this, [this, group = tab.storeItemTabGroup] { SelectStoreTab(group); });
    gachaButton->OnClick.Add(this, &StoreUI::OpenGacha);
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &StoreUI::Refresh);
}

void StoreUI::Start() { SelectStoreTab(StoreItemTabGroup::ALL); }

void StoreUI::OnPanelOpenedHandler() {
    VisitedFeatureUI::OnPanelOpenedHandler();
    Refresh();
    gachaCoinWidget->SlideIn();
    // Each visit starts at the stall, whichever view was left last. This also sets currentView,
    // which Show relies on.
    OpenShop();
    // The offer counts as seen only if a video is at hand and today's aren't used up.
    if (GameAdsManager::IsVideoRewardAvailable() && StoreManager::Instance()->CanClaimVideoReward())
        PersistentBus().Dispatch(OnRewardedAdImpressedEvent{{}, StoreManager::adContext});
}

void StoreUI::OnPanelCloseHandler(bool forced) {
    VisitedFeatureUI::OnPanelCloseHandler(forced);
    gachaCoinWidget->SlideOut();
}

void StoreUI::Refresh() {
    auto& store = *StoreManager::Instance();
    // Cleared here as well as by the video card, so the count is already right for whatever is
    // asked below or later.
    if (store.HasToResetRewardTime()) store.ResetRewardVideo();
    auto& token = ResourcesManager::Instance()->gachaCoinDefinition;
    gachaCoinWidget->ForceSlideIn(token, token->GameStateAmount());
    tokenOfDay->SetActive(StoreManager::HasUseForTokens());
}

void StoreUI::SelectStoreTab(StoreItemTabGroup group) {
    bool isEmpty = true;
    for (auto& tab : storeTabs) {
        tab.tabButton->SetInteractable(tab.storeItemTabGroup != group);
        bool isShown = group == StoreItemTabGroup::ALL || group == tab.storeItemTabGroup;
        for (auto& container : tab.tabContainers) container->SetActive(isShown);
        // One shown tab with a container is enough to make this false. It goes by containers, not
        // by what is inside them: a chosen tab with an empty list brings up the notice, while ALL
        // does so only if every tab is without containers.
        isEmpty &= !isShown || tab.tabContainers.empty();
    }
    noMoreItemsInTabView->SetActive(isEmpty);
}

// ---- The stall, and the gumball machine beside it

void StoreUI::OpenShop() {
    SwitchTo(*shopView, *GachaMachine::Instance()->shopPosition);
    Log("Opened Shop");
}
void StoreUI::OpenShop(StoreItemTabGroup group) {
    SelectStoreTab(group);
    OpenShop();
}
void StoreUI::OpenGacha() {
    SwitchTo(*gachaView, *GachaMachine::Instance()->gachaPosition);
    Log("Opened Gacha");
}

void StoreUI::SwitchTo(Object& view, Transform& cameraPosition) {
    // Both views are slid each time, so the one that leaves needs no separate call.
    for (auto* each : {shopView.Get(), gachaView.Get()}) Slide(*each, each == &view);
    currentView = &view;
    CityManager::Instance()->MoveCameraTo(cameraPosition, 0.3f);
}

void StoreUI::Slide(Object& view, bool show) {
    // A slide still under way would pull against the new one when views are switched quickly.
    Tween::KillAll(view);
    view.SetActive(true);
    // A hidden view stays active and is only moved down by its own height, a view of 800 to -800,
    // so its components keep running.
    Tween::MoveAnchoredY(view, show ? 0 : -view.GetRect()->Size().y, 0.25f);
}

// Leaves currentView as it is, so hiding and showing return to the same view. One must have been
// opened before.
void StoreUI::Show(bool show) {
    Slide(*currentView, show);
    auto& city = CityManager::Instance()->UI();
    city.ActiveFrame(show);
    city.ActiveGoldView(show);
    if (show) gachaCoinWidget->SlideIn();
    else gachaCoinWidget->SlideOut();
}
