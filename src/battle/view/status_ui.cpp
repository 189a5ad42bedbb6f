#include "battle/view/status_ui.h"

#include "battle/view/info_bubble.h"
#include "battle/view/power_up_info_ui.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StatusUI, Component, status, statusGrid, powerUps, statusInfo, statusEffectDescription,
                statusEffectIcon, powerUpContainer, towerPowerUpContainer, hpFillBar, hpDamageBar, hpLabel, shieldLabel,
                shieldAnim, shieldBkg, defaultBkg, statusPosition, powerUpPosition)

void StatusUI::ShowStatusInfo(bool show, bool atPowerUps) {
    if (!statusInfo || statusInfo->IsActive() == show) return;
    scaleTween.Kill();
    if (auto& anchor = atPowerUps ? powerUpPosition : statusPosition)
        statusInfo->GetTransform().SetPosition(anchor->GetTransform().Position());
    scaleTween = Tween::Scale(statusInfo, show ? InfoBubble::FullScale(*statusInfo) : 0, 0.2f).Ease(Ease::OutCubic);
    if (show) {
        statusInfo->SetActive(true);
        scaleTween.From(0);
    } else {
        scaleTween.OnComplete(this, [this] { statusInfo->SetActive(false); });
    }
}
