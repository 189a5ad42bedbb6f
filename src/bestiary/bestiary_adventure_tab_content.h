// The lands: who lives there, or how to get there.
#pragma once

#include "bestiary/bestiary_main_tab.h"
#include "engine/definition.h"

class BestiaryAdventureUnlockedZoneTabContent;
class Image;
class ZoneGroupDefinition;

// The button draws the state of its land but doesn't handle the tap itself: the tab adds that to
// tabButton after Setup.
class BestiaryAdventureZoneTabButton : public Component {
public:
    REFLECTED_TYPE(BestiaryAdventureZoneTabButton)

    Shared<::ZoneGroupDefinition> ZoneGroupDefinition;
    Ref<Button> tabButton;

    void Setup(Shared<::ZoneGroupDefinition> zoneGroup);
    void ChangeSelectionView(bool selected) { selectedView->SetActive(selected); }
    // It reads everything from the land again, so it may be called at any time once Setup has set
    // one.
    void RefreshView();

private:
    Ref<Image> zoneIcon;
    Ref<Object> selectedView, lockedViewContainer, lockIcon, notificationIcon;
};

class BestiaryAdventureTabContent : public BestiaryMainTab {
public:
    REFLECTED_TYPE(BestiaryAdventureTabContent)

    static constexpr const char* SAVED_CURRENT_SELECTED_ZONE_DEFINITION_KEY = "SavedLastSelectedDefinitionName";

    static bool HasPendingChanges(); // somebody of an open land is new, or has something to give
    bool HasToShowNotificationIcon() const override { return HasPendingChanges(); }
    void OpenTab() override;

private:
    void PopulateZoneButtons();
    // Saves the choice and switches the view even if the land is already chosen; the tap handler
    // filters out that case.
    void ChangeZoneType(const Shared<ZoneGroupDefinition>& zoneGroup);
    void OnZoneTabButtonTappedHandler(const Shared<ZoneGroupDefinition>& zoneGroup);

    // Rebuilt together with the children of zoneTabButtonsContainer on each opening, in the order
    // of the lands.
    std::vector<Ref<BestiaryAdventureZoneTabButton>> AllZoneTabButtons;
    // Null until the tab is opened for the first time.
    Shared<ZoneGroupDefinition> currentSelectedZone;
    Ref<Object> zoneTabButtonsContainer;
    Ref<BestiaryAdventureUnlockedZoneTabContent> adventureUnlockedZoneTabContentInfo;
    Ref<Object> adventureLockedZoneTabContentInfo, stepsToUnlockItemContainter;
};
