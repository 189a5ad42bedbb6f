// The panel of the stall: what is free there, by tabs, and the way to the gumball machine beside it.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"

class Button;
class ResourceWidget;

enum class StoreItemTabGroup { ALL, CLASSES, CURRENCIES, COSMETICS, FREEBIES };
REFLECT_ENUM(StoreItemTabGroup, ALL, CLASSES, CURRENCIES, COSMETICS, FREEBIES)

struct StoreTab {
    StoreItemTabGroup storeItemTabGroup = StoreItemTabGroup::ALL;
    Ref<Button> tabButton;
    std::vector<Ref<Object>> tabContainers; // seen on this tab and on that of everything

    REFLECTED(StoreTab)
};

class StoreUI : public VisitedFeatureUI<OnStorePanelOpenedEvent, OnStorePanelClosedEvent, StoreActivityTracker> {
public:
    REFLECTED_TYPE(StoreUI)

    void OpenShop();
    void OpenShop(StoreItemTabGroup group);
    void OpenGacha();
    void Show(bool show); // the view at hand, and all that frames it
    void Log(std::string activity) { CurrentActivityTracker.ActivityLog.push_back(std::move(activity)); }

protected:
    void Awake() override;
    void Start() override;
    void OnPanelOpenedHandler() override;
    void OnPanelCloseHandler(bool forced) override;

private:
    void SelectStoreTab(StoreItemTabGroup group);
    void Refresh();
    void SwitchTo(Object& view, Transform& cameraPosition);
    static void Slide(Object& view, bool show);

    std::vector<StoreTab> storeTabs;
    Ref<Object> noMoreItemsInTabView, tokenOfDay;
    Ref<Object> shopView, gachaView, currentView;
    Ref<Button> gachaButton;
    Ref<ResourceWidget> gachaCoinWidget;
};
