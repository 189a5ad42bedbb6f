// Who's Who: all that the player has met, in several views. The pages of a foe and of a card lie over them.
#pragma once

#include "app/base_pop_up.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_main_tab.h"

class BestiaryAdventureExtraInfoPanel;
class BestiaryItemExtraInfoPanel;

class BestiaryPopup : public BasePopUp {
public:
    REFLECTED_TYPE(BestiaryPopup)

    BestiaryActivityTracker CurrentActivityTracker;

    BestiaryMainTab* CurrentMainTab() const { return currentMainTab.Get(); } // none before the first frame
    void SelectMainTab(size_t tabIndex);

protected:
    void Start() override;
    void OnDestroy() override;

private:
    void RefreshMainTabButtons();
    void Log(std::string activity) { CurrentActivityTracker.ActivityLog.push_back(std::move(activity)); }

    void OnOpenNPCExtraInfo(const OnBestiaryOpenNPCExtraInfoRequestEvent& event);
    void OnReturnNPCExtraInfo();
    void OnOpenItemExtraInfo(const OnBestiaryOpenItemExtraInfoRequestEvent& event);
    void OnReturnItemExtraInfo();
    void OnOpenedAnyClassTab(const OnBestiaryOpenedAnyClassTabEvent& event);

    std::vector<Ref<BestiaryMainTabButton>> allMainTabButtons;
    std::vector<Ref<BestiaryMainTab>> allMainTabs; // each belongs to the button at its place
    Ref<BestiaryMainTab> currentMainTab;
    Ref<BestiaryAdventureExtraInfoPanel> bestiaryAdventureExtraInfoPanel;
    Ref<BestiaryItemExtraInfoPanel> bestiaryItemExtraInfoPanel;
};
