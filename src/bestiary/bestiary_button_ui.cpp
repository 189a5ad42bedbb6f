// The button at the Basin that opens the bestiary, and the dot on the Basin's tab.
#include "bestiary/bestiary_adventure_tab_content.h"
#include "bestiary/bestiary_classes_tab_content.h"
#include "city/notification_icons.h"
#include "city/shrine_panel_button.h"
#include "engine/scenes.h"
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

    Ref<BestiaryButtonUI> bestiary; // hidden on the first visit

    void Start() override {
        bestiary = Scenes::FindFirst<BestiaryButtonUI>(true);
        NotificationIconBase::Start();
    }
    bool NotificationIconActive() const override {
        bool leadsToNews = bestiary && bestiary->GetObject().IsActive() && HasNews();
        return leadsToNews || DailyRunManager::Instance()->IsWaiting();
    }
};

} // namespace
