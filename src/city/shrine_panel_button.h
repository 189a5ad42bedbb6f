// The round buttons around the Basin: each opens a dialog, and a dot says that there is something new in it.
#pragma once

#include "engine/object.h"
#include "engine/task.h"

class ShrineUI;

class BaseShrinePanelButtonUI : public Component {
public:
    REFLECTED(BaseShrinePanelButtonUI)

    virtual void OpenPopup();
    void UpdateNotificationIcon();
    void HideForThisVisit(); // one thing at a time

protected:
    void Start() override; // an override calls this one
    virtual bool ShouldShowNotificationIcon() const = 0;
    virtual bool IsOffered() const { return true; } // hidden otherwise
    virtual void OnOpenPopupButtonClickedHandler(); // a click: sounds and opens
    void Refresh();                                 // after every change of the account

    ShrineUI& Panel() const;

    std::string popupToOpen;  // its name
    std::string activityName; // as the analytics know it: "Opened Bestiary"

private:
    Task<> KeepDotUpToDate();

    Ref<Object> notificationIcon;
    bool isHidden = false;
};
