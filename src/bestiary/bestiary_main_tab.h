// One of the views of the bestiary, and the button that leads to it.
#pragma once

#include "engine/object.h"

class Button;

class BestiaryMainTab : public Component {
public:
    REFLECTED(BestiaryMainTab)

    virtual bool HasToShowNotificationIcon() const = 0;
    virtual void OpenTab(); // an override calls this one first, then fills the view
    virtual void CloseTab();

private:
    Ref<Object> tabContent;
};

class BestiaryMainTabButton : public Component {
public:
    REFLECTED_TYPE(BestiaryMainTabButton)

    Ref<Button> tabButton;

    void Setup(bool hasToShowNotificationIcon, bool selected);

private:
    Ref<Object> selectedView, notificationIcon;
};
