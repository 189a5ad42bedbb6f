// The way from the Basin to the dojo, once there is one.
#include "city/shrine_panel_button.h"
#include "modes/daily_challenge_manager.h"

namespace {

class DailyChallengeButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(DailyChallengeButtonUI, BaseShrinePanelButtonUI)

    bool IsOffered() const override { return DailyChallengeManager::Instance()->DailyChallengeActive(); }
    bool ShouldShowNotificationIcon() const override { return DailyChallengeManager::Instance()->HasUnsolved(); }
};

} // namespace
