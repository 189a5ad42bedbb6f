// The classes of heroes, those that the player can play first.
#pragma once

#include "bestiary/bestiary_main_tab.h"
#include "engine/definition.h"

class BestiaryClassItem;
class ClassScriptable;
class Image;

// One button of the row. Its class is public so that the tab can compare it with the chosen one
// and set the highlight.
class BestiaryClassTabButton : public Component {
public:
    REFLECTED_TYPE(BestiaryClassTabButton)

    Shared<::ClassScriptable> ClassScriptable;
    Ref<Button> tabButton;

    void Setup(Shared<::ClassScriptable> heroClass);
    void ChangeSelectionView(bool selected) { selectedView->SetActive(selected); }

private:
    // Runs in Setup and again on both bus events that Setup subscribes to.
    void UpdateNotificationIcon();

    Ref<Image> classIcon;
    Ref<Object> selectedView, lockedViewContainer, notificationIcon;
};

class BestiaryClassesTabContent : public BestiaryMainTab {
public:
    REFLECTED_TYPE(BestiaryClassesTabContent)

    static bool HasPendingChanges(); // a playable one was never looked at, or has something to give
    bool HasToShowNotificationIcon() const override { return HasPendingChanges(); }
    void OpenTab() override;

private:
    void PopulateAllClassTabButtons();
    void SelectClass(const Shared<ClassScriptable>& heroClass);

    // In the order shown, and refilled together with the container's children, so it keeps no
    // button of an earlier opening.
    std::vector<Ref<BestiaryClassTabButton>> AllClassTabButtons;
    // Tells a tap on another class from a repeated one.
    Shared<ClassScriptable> CurrentSelectedClass;
    Ref<Object> classTabButtonsContainer;
    Ref<BestiaryClassItem> bestiaryClassItem;
};
