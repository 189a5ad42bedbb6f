/*
 * Arranges what surrounds a fighter's health bar: the grid of status icons and the bubbles that
 * explain them. FoldIcons hides icons that don't fit and RowsOfIcons counts what it left visible,
 * so the count is right only after folding. Both kinds of bubble open and close through
 * ShowBubble, each with a tween of its own.
 */
#include "battle/view/status_ui.h"

#include "battle/view/battle_icon.h"
#include "battle/view/info_bubble.h"
#include "battle/view/power_up_info_ui.h"
#include "classes/paladin_skill.h"
#include "classes/paladin_skill_bar.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer_trigger.h"

REFLECTION_TYPE(StatusUI, Component, status, statusGrid, powerUps, statusInfo, statusEffectDescription,
                statusEffectIcon, powerUpContainer, towerPowerUpContainer, paladinBlessingInfoUI, hpFillBar,
                hpDamageBar, hpLabel, shieldLabel, shieldAnim, shieldBkg, defaultBkg, statusPosition, powerUpPosition,
                iconRows, moreIcons)

Rect StatusUI::Outline(bool withShield) const {
    // Starts with the bar's own rectangle and widens it by each child's, moved to the child's
    // place in the bar. The shield can be left out.
    auto& bar = *hpFillBar->GetObject().Parent();
    auto outline = bar.GetRect()->LocalRect();
    for (auto* part : bar.Children()) {
        if (!withShield && shieldAnim && part == &shieldAnim->GetObject()) continue;
        auto& place = *part->GetRect();
        auto own = place.LocalRect();
        outline.min = glm::min(outline.min, vec2(place.LocalPosition()) + own.min);
        outline.max = glm::max(outline.max, vec2(place.LocalPosition()) + own.max);
    }
    return outline;
}

void StatusUI::Awake() {
    // Only flips the choice; the icons change with the next FoldIcons.
    if (moreIcons) moreIcons->OnClick.Add(this, [this](PointerEvent&) { isUnfolded = !isUnfolded; });
}

void StatusUI::FoldIcons() {
    auto& more = moreIcons->GetObject();
    auto icons = statusGrid->Children();
    // The button lies in the same grid but is not a status, so it must not be counted or hidden as
    // one.
    std::erase(icons, &more);
    int room = iconRows * statusGrid->Need<GridLayout>().count;
    bool isCrowded = int(icons.size()) > room;
    // The button takes a cell itself. With 2 rows of 4 and 11 icons, 7 stay beside it and 4 go
    // away, so it reads "+4". Unfolded, nothing is hidden and it reads "-".
    int away = isCrowded && !isUnfolded ? int(icons.size()) - (room - 1) : 0;
    more.SetActive(isCrowded);
    if (isCrowded) {
        if (statusGrid->Children().back() != &more) more.SetAsLast();
        more.GetInChildren<Label>(true)->text = away > 0 ? "+" + std::to_string(away) : "-";
    }
    // Quiet icons go to the end of this local list, where hiding begins; the order within the grid
    // doesn't change.
    std::stable_partition(icons.begin(), icons.end(), [](Object* icon) { return !icon->Need<BattleIcon>().IsQuiet(); });
    // With 11 icons and 4 away, index 6 still passes (5 > 4) and index 7 doesn't (4 > 4).
    for (size_t i = 0; i < icons.size(); i++) icons[i]->SetActive(int(icons.size() - i) > away);
}

int StatusUI::RowsOfIcons() const {
    auto icons = statusGrid->Children();
    // The button counts too while it is active, as it fills a cell.
    int count = int(std::ranges::count_if(icons, [](auto* icon) { return icon->IsActive(); }));
    int columns = statusGrid->Need<GridLayout>().count;
    // Rounds up: 5 active icons in 4 columns give (5 + 3) / 4 = 2 rows.
    return (count + columns - 1) / columns;
}

void StatusUI::ShowStatusInfo(bool show, bool atPowerUps) {
    if (statusInfo) ShowBubble(*statusInfo, show, atPowerUps ? powerUpPosition : statusPosition, scaleTween);
}

void StatusUI::ShowPaladinBlessingInfoUI(bool show, const PaladinSkill& skill) {
    if (!paladinBlessingInfoUI) return;
    auto& bubble = paladinBlessingInfoUI->GetObject();
    // Filled only on opening, so repeated calls don't set it up again while it is on the screen.
    if (show && !bubble.IsActive()) paladinBlessingInfoUI->Setup(skill);
    ShowBubble(bubble, show, powerUpPosition, blessingTween);
}

void StatusUI::ShowBubble(Object& bubble, bool show, const Ref<Object>& anchor, Tween& tween) {
    // A closing bubble still counts as active until its tween has ended.
    if (bubble.IsActive() == show) return;
    tween.Kill();
    if (anchor) bubble.GetTransform().SetPosition(anchor->GetTransform().Position());
    tween = Tween::Scale(&bubble, show ? InfoBubble::FullScale(bubble) : 0, 0.2f).Ease(Ease::OutCubic);
    if (show) {
        bubble.SetActive(true);
        tween.From(0);
    } else {
        // Switched off only at the end, so that the shrinking can be seen.
        tween.OnComplete(&bubble, [&bubble] { bubble.SetActive(false); });
    }
}
