#include "battle/view/status_ui.h"

#include "battle/view/info_bubble.h"
#include "battle/view/power_up_info_ui.h"
#include "classes/paladin_skill.h"
#include "classes/paladin_skill_bar.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StatusUI, Component, status, statusGrid, powerUps, statusInfo, statusEffectDescription,
                statusEffectIcon, powerUpContainer, towerPowerUpContainer, paladinBlessingInfoUI, hpFillBar,
                hpDamageBar, hpLabel, shieldLabel, shieldAnim, shieldBkg, defaultBkg, statusPosition, powerUpPosition)

void StatusUI::ShowStatusInfo(bool show, bool atPowerUps) {
    if (statusInfo) ShowBubble(*statusInfo, show, atPowerUps ? powerUpPosition : statusPosition, scaleTween);
}

void StatusUI::ShowPaladinBlessingInfoUI(bool show, const PaladinSkill& skill) {
    if (!paladinBlessingInfoUI) return;
    auto& bubble = paladinBlessingInfoUI->GetObject();
    if (show && !bubble.IsActive()) paladinBlessingInfoUI->Setup(skill);
    ShowBubble(bubble, show, powerUpPosition, blessingTween);
}

void StatusUI::ShowBubble(Object& bubble, bool show, const Ref<Object>& anchor, Tween& tween) {
    if (bubble.IsActive() == show) return;
    tween.Kill();
    if (anchor) bubble.GetTransform().SetPosition(anchor->GetTransform().Position());
    tween = Tween::Scale(&bubble, show ? InfoBubble::FullScale(bubble) : 0, 0.2f).Ease(Ease::OutCubic);
    if (show) {
        bubble.SetActive(true);
        tween.From(0);
    } else {
        tween.OnComplete(&bubble, [&bubble] { bubble.SetActive(false); });
    }
}
