// The button at the Basin that opens the bestiary, and the dot on the Basin's tab.
#include "bestiary/bestiary_adventure_tab_content.h"
#include "bestiary/bestiary_classes_tab_content.h"
#include "city/notification_icons.h"
#include "city/shrine_panel_button.h"
#include "modes/daily_run_manager.h"

namespace {

bool HasNews() {
    return BestiaryAdventureTabContent::HasPendingChanges() || BestiaryClassesTabContent::HasPendingChanges();
}

class BestiaryButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(BestiaryButtonUI, BaseShrinePanelButtonUI)

    bool ShouldShowNotificationIcon() const override { return HasNews(); }
};

class NotificationIconShrine : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconShrine, NotificationIconBase)

    bool NotificationIconActive() const override { return HasNews() || DailyRunManager::Instance()->IsWaiting(); }
};

} // namespace
